/*
 * Finds garbage that reference counts alone can't end, such as a closure held by the very variable
 * it captured. Tracked objects enter and leave two lists, one of them for containers. A pass turns
 * the entries into nodes, counts the references that the nodes hold among themselves, marks what
 * is also held from elsewhere with all it leads to, and empties the remainder. The pass after a
 * frame leaves containers out; everything() takes both lists.
 */
#include "interpreter/Closure.hpp"

#include <unordered_map>

namespace interpreter {

std::vector<Tracked*>& Collector::tracked(bool containers) {
    // Never deleted, so objects that end while the program shuts down can still take themselves
    // out.
    static auto* const lists = new std::vector<Tracked*>[2];
    return lists[containers];
}

Tracked::Tracked(Counted* self, Kind kind)
    : self(self)
    , own(kind) {
    auto& list = Collector::tracked(isContainer());
    index = list.size();
    list.push_back(this);
}

Tracked::~Tracked() {
    auto& list = Collector::tracked(isContainer());
    // The last entry fills the gap, so removal needs no search: of five entries, taking out number
    // 1 moves number 4 there and sets its index to 1.
    list[index] = list.back();
    list[index]->index = index;
    list.pop_back();
}

struct Collector::Node {
    Counted* self;
    Kind kind;
    uint32_t inside = 0; // how many references come from other nodes
    bool reached = false;

    template <class Visit> void eachReference(Visit visit) const {
        const auto value = [&](const Value& held) {
            if (held.isReference()) visit(held.asReference(), held.kind());
        };
        const auto entries = [&](const Dict& dict) {
            for (const Dict::Entry& entry : dict.all()) {
                value(entry.key);
                value(entry.value);
            }
        };
        // A reference that isn't visited leaves `inside` too low, which keeps the object held; so
        // what functions other than Closure hold is spared.
        if (kind == Kind::Null) value(*static_cast<Captured*>(self)->at);
        else if (kind == Kind::List) std::ranges::for_each(static_cast<ListData*>(self)->items, value);
        else if (kind == Kind::Map) entries(static_cast<MapData*>(self)->entries);
        else if (kind == Kind::Record) entries(static_cast<Record*>(self)->entries);
        else if (kind == Kind::Function && typeid(*self) == typeid(Closure))
            for (const Ref<Shared>& cell : static_cast<Closure*>(self)->cells) visit(cell.get(), Kind::Null);
    }

    void empty() const {
        if (kind == Kind::Null) *static_cast<Captured*>(self)->at = {};
        else if (kind == Kind::List) const auto old = std::exchange(static_cast<ListData*>(self)->items, {});
        else if (kind == Kind::Map) static_cast<MapData*>(self)->entries.clear();
        else if (kind == Kind::Record) static_cast<Record*>(self)->entries.clear();
    }
};

void Collector::afterFrame() {
    if (tracked(false).size() < enough) return;
    collect(false);
    // With 30,000 survivors the next pass waits for 60,000; with 2,000, for 10,000.
    enough = std::max<size_t>(10'000, tracked(false).size() * 2);
}

void Collector::everything() { collect(true); }

// What has more references than the nodes hold among themselves is in use, with all it leads to. The rest is emptied,
// and so ends by its counts.
void Collector::collect(bool withContainers) {
    std::vector<Node> nodes;
    std::unordered_map<const Counted*, size_t> places;
    const auto add = [&](Counted* self, Kind kind) {
        places.emplace(self, nodes.size());
        nodes.push_back({self, kind});
    };
    for (const Tracked* one : tracked(false)) add(one->self, one->own);
    if (withContainers)
        for (const Tracked* one : tracked(true)) add(one->self, one->own);

    // Goes by index and on a copy of the node, since add() may grow the vector and move its
    // elements during the visit; nodes added here get their turn, too.
    for (size_t i = 0; i < nodes.size(); ++i)
        Node(nodes[i]).eachReference([&](Counted* held, Kind kind) {
            const bool isContainer = kind == Kind::List || kind == Kind::Map || kind == Kind::Record;
            if (withContainers && isContainer && !places.contains(held)) add(held, kind);
            if (const auto place = places.find(held); place != places.end()) ++nodes[place->second].inside;
        });

    std::vector<size_t> reached;
    const auto reach = [&](size_t i) {
        if (!std::exchange(nodes[i].reached, true)) reached.push_back(i);
    };
    // A closure and a cell that hold just each other have one share and one inside each, so
    // neither starts the marking.
    for (size_t i = 0; i < nodes.size(); ++i)
        if (nodes[i].self->shares() > nodes[i].inside) reach(i);
    while (!reached.empty()) {
        const Node node = nodes[reached.back()];
        reached.pop_back();
        node.eachReference([&](Counted* held, Kind) {
            if (const auto place = places.find(held); place != places.end()) reach(place->second);
        });
    }

    std::erase_if(nodes, [](const Node& node) { return node.reached; });
    // Keeps the nodes alive until the last is emptied; otherwise emptying one could free another
    // that the loop below still has to touch.
    const std::vector<Ref<Counted>> held = [&] {
        std::vector<Ref<Counted>> all;
        for (const Node& node : nodes) all.push_back(node.self);
        return all;
    }();
    for (const Node& node : nodes) node.empty();
}

} // namespace interpreter
