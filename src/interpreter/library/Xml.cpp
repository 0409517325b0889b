/*
 * Reads XML text into a tree of nodes, lets scripts change the tree, and prints it again. One node
 * type serves for everything, and its kind decides what its text means. A parent holds its
 * children, while a child knows its parent only weakly, so addChild and removeChild must keep both
 * sides in step. XmlReader walks the text once with a single position and adds nodes to the
 * innermost open element; print goes through the tree recursively. Both use the table of marks, so
 * what is read in one form is written in the same one.
 */
#include "core/Class.hpp"
#include "core/TextTools.hpp"

#include <algorithm>

// A node of an XML document: the document itself, an element, text, or something that is only kept.
class Xml : public Object {
public:
    // Scripts see these as integers through the constants registered below, so the order is part
    // of what they get.
    enum Type { Element, PCData, CData, Comment, DocType, ProcessingInstruction, Document };

    static Ref<Xml> parse(const std::string& text);
    static Ref<Xml> createElement(const std::string& name) { return node(Element, name); }
    static Ref<Xml> createPCData(const std::string& text) { return node(PCData, text); }
    static Ref<Xml> createCData(const std::string& text) { return node(CData, text); }
    static Ref<Xml> createComment(const std::string& text) { return node(Comment, text); }
    static Ref<Xml> createDocument() { return node(Document, ""); }

    int get_nodeType() const { return type; }
    Value get_nodeName() const { return type == Element ? Value(text) : Value(); }
    Value get_nodeValue() const { return type == Element || type == Document ? Value() : Value(text); }
    Ref<Xml> get_parent() const { return owner.get(); }

    Value get(const std::string& name) const { return values.get(name); }
    void set(const std::string& name, const std::string& value) { values.set(name, value); }
    bool exists(const std::string& name) const { return values.has(name); }
    void remove(const std::string& name) { values.remove(name); }
    Value attributes() const { return Value(values).call("keys"); }

    void addChild(const Ref<Xml>& child) {
        // A node has one parent at most, so it leaves the old one first. Adding a child again to
        // the same parent therefore moves it to the end.
        if (const Ref<Xml> old = child->owner.get()) old->removeChild(child);
        int levels = 0;
        // Climbs from this node to the root. Meeting the child on the way would close a circle, in
        // which this loop and print would never end.
        for (Ref<Xml> above = this; above; above = above->owner.get()) {
            if (above == child) throw Error("An XML node can't be inside of itself");
            // The climb counts this node as 1, so the parent may be at level 1000 but no deeper.
            // Nodes below the child aren't counted, which is why print has a limit as well.
            if (++levels > deepest) throw Error("Nested too deeply");
        }
        child->owner = this;
        children.push(child);
    }
    bool removeChild(const Ref<Xml>& child) {
        // A node that isn't a child here keeps its owner, as it may belong to another parent.
        if (!children.remove(child)) return false;
        child->owner = nullptr;
        return true;
    }
    Value iterator() const { return Value(children).call("iterator"); }
    Value elements() const {
        return elementsWhere([](const Xml&) { return true; });
    }
    Value elementsNamed(const std::string& name) const {
        return elementsWhere([&](const Xml& child) { return child.text == name; });
    }
    Ref<Xml> firstChild() const { return children[0]; }
    Ref<Xml> firstElement() const {
        for (const Ref<Xml>& child : children)
            if (child->type == Element) return child;
        return nullptr;
    }

    std::string toString() const override;

private:
    friend class XmlReader;
    static constexpr int deepest = 1000;
    void print(std::string& out, int depth) const;
    static Ref<Xml> node(Type type, const std::string& text) {
        const auto made = make<Xml>();
        made->type = type;
        made->text = text;
        return made;
    }
    // Collects the matches before handing out an iterator, so children added or removed during the
    // walk don't disturb it. The test is used up by then, which lets elementsNamed capture its
    // name by reference.
    template <class Wanted> Value elementsWhere(Wanted wanted) const {
        List<Ref<Xml>> found;
        for (const Ref<Xml>& child : children)
            if (child->type == Element && wanted(*child)) found.push(child);
        return Value(found).call("iterator");
    }

    Type type = Element;
    std::string text; // an element's name
    Map<std::string> values;
    List<Ref<Xml>> children;
    // Weak, as parent and child would otherwise keep each other alive. A child kept alone, after
    // its parent is gone, has no parent.
    Weak<Xml> owner;
};

CLASS(Xml, "Xml", Object) {
    MEMBERS(nodeType, nodeName, nodeValue, parent, get, set, exists, remove, attributes, addChild, removeChild,
            iterator, elements, elementsNamed, firstChild, firstElement);
    STATICS(parse, createElement, createPCData, createCData, createComment, createDocument);
    for (const auto& [name, type] : {std::pair("Element", Self::Element),
                                     {"PCData", Self::PCData},
                                     {"CData", Self::CData},
                                     {"Comment", Self::Comment},
                                     {"DocType", Self::DocType},
                                     {"ProcessingInstruction", Self::ProcessingInstruction},
                                     {"Document", Self::Document}})
        CONSTANT(name, int(type));
}

namespace {
// Replaces the ampersand first, so that those of the other entities stay single. Apostrophes can
// stay, because print puts values in double quotes.
std::string coded(std::string text) {
    const std::pair<const char*, const char*> entities[] = {
        {"&", "&amp;"}, {"<", "&lt;"}, {">", "&gt;"}, {"\"", "&quot;"}};
    for (const auto& [sign, entity] : entities) text = replaceAll(text, sign, entity);
    return text;
}

// What stands between two marks and is kept as it is.
constexpr struct {
    Xml::Type type;
    std::string_view start, end;
} kept[] = {
    {Xml::Comment, "<!--", "-->"},
    {Xml::CData, "<![CDATA[", "]]>"},
    {Xml::DocType, "<!DOCTYPE", ">"},
    {Xml::ProcessingInstruction, "<?", "?>"},
};
} // namespace

class XmlReader {
public:
    // Only a view is kept, so the text has to outlive the reader. In parse both last for the one
    // expression.
    explicit XmlReader(std::string_view text)
        : text(text) {}

    // `inside` is the element that is open at the moment. For "<a>x</a>" it goes from the document
    // to a, which receives the text x, and back to the document.
    Ref<Xml> read() {
        // Held to the end, since the weak owners alone would not keep the open elements' parents
        // alive.
        const Ref<Xml> document = Xml::createDocument();
        Ref<Xml> inside = document;
        while (at < text.size()) {
            if (text[at] != '<') inside->addChild(Xml::createPCData(withoutEntities(until("<", false))));
            else if (!readKept(*inside)) inside = text.substr(at, 2) == "</" ? close(inside) : open(inside);
        }
        // Anything but the document means that an element was never closed.
        if (inside != document) fail("Expected </" + inside->text + ">");
        return document;
    }

private:
    [[noreturn]] void fail(const std::string& what) const {
        const auto line = 1 + std::ranges::count(text.substr(0, at), '\n');
        throw Error("XML line " + std::to_string(line) + ": " + what);
    }
    // Returns what comes before the mark and stops in front of it, so the caller steps over the
    // mark. If the mark isn't needed, the rest of the text will do, as for text after the last
    // tag.
    std::string until(std::string_view end, bool needed = true) {
        const size_t start = at, found = text.find(end, at);
        if (found == text.npos && needed) fail("Expected " + std::string(end));
        at = std::min(found, text.size());
        return std::string(text.substr(start, at - start));
    }
    void skipBlank() { at = std::min(text.find_first_not_of(" \t\r\n", at), text.size()); }
    std::string name() {
        const size_t start = at;
        at = std::min(text.find_first_of(" \t\r\n=<>/\"'", at), text.size());
        if (at == start) fail("Expected a name");
        return std::string(text.substr(start, at - start));
    }

    bool readKept(Xml& inside) {
        for (const auto& [type, start, end] : kept) {
            if (!text.substr(at).starts_with(start)) continue;
            at += start.size();
            inside.addChild(Xml::node(type, until(end)));
            at += end.size();
            return true;
        }
        return false;
    }

    // Returns the element that is open afterwards: the new one, or the old one if the tag closes
    // itself with "/>".
    Ref<Xml> open(const Ref<Xml>& inside) {
        ++at;
        const Ref<Xml> element = Xml::createElement(name());
        inside->addChild(element);
        for (skipBlank(); at < text.size() && text[at] != '>' && text[at] != '/'; skipBlank()) {
            const std::string attribute = name();
            skipBlank();
            // Between the name and the equals sign only blanks may stand, and these are skipped
            // already, so anything found here is an error.
            if (until("=", true).size()) fail("Expected = after " + attribute);
            ++at;
            skipBlank();
            if (at >= text.size() || (text[at] != '"' && text[at] != '\'')) fail("Expected a value in quotes");
            // Remembers which quote opened the value. Only the same one ends it, so the other kind
            // may stand inside.
            const std::string_view quote = text.substr(at++, 1);
            element->set(attribute, withoutEntities(until(quote)));
            ++at;
        }
        const bool isEmpty = text.substr(at, 2) == "/>";
        if (!isEmpty && text.substr(at, 1) != ">") fail("Expected >");
        at += isEmpty ? 2 : 1;
        return isEmpty ? inside : element;
    }

    Ref<Xml> close(const Ref<Xml>& inside) {
        at += 2;
        const std::string closed = name();
        // Tags must close in reverse order. The document is no element, so a closing tag too many
        // fails here too.
        if (inside->type != Xml::Element || closed != inside->text) fail("Unexpected </" + closed + ">");
        until(">");
        ++at;
        return inside->get_parent();
    }

    std::string_view text;
    // Never goes past the size of the text, as substr would throw there.
    size_t at = 0;
};

Ref<Xml> Xml::parse(const std::string& text) { return XmlReader(text).read(); }

std::string Xml::toString() const {
    std::string out;
    print(out, 0);
    return out;
}

void Xml::print(std::string& out, int depth) const {
    // Counts from the node being printed, which is 0, and not from its root.
    if (depth > deepest) throw Error("Nested too deeply");
    const auto inside = [&] {
        for (const Ref<Xml>& child : children) child->print(out, depth + 1);
    };
    // Only text is escaped here. The kinds in the table go out unchanged between their marks, and
    // the document has none of its own.
    if (type == PCData) out += coded(text);
    if (type == Document) inside();
    for (const auto& [one, start, end] : kept)
        if (one == type) out.append(start).append(text).append(end);
    if (type != Element) return;
    out += "<" + text;
    for (const auto& [name, value] : values.all()) out += " " + name + "=\"" + coded(value) + "\"";
    // An element without children prints in the short form, so "<a></a>" is read and comes back as
    // "<a/>".
    if (children.empty()) {
        out += "/>";
        return;
    }
    out += ">";
    inside();
    out += "</" + text + ">";
}
