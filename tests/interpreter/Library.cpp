/*
 * Checks the classes that scripts can use, from Math and StringTools to Date, Xml and the file
 * system, by comparing results as text. Each case becomes a tea::SScript, which runs the code as
 * it is made and keeps the result or error for run to pick up. The table runs with a clock, date
 * and random number that are fixed in interpreter::host and put back afterwards. The last test
 * works on real files while it holds a TestFolder.
 */
#include "TestFolder.hpp"
#include "interpreter/Host.hpp"
#include "interpreter/SScript.hpp"

#include <doctest/doctest.h>

namespace {
// After an error returnValue is null, so the message is given instead and a failed case shows its
// reason.
std::string run(const std::string& code) {
    const auto script = make<tea::SScript>(code);
    return script->parsingException ? script->parsingException->message : script->returnValue.toString();
}
} // namespace

TEST_CASE("the base library of scripts") {
    const interpreter::Host usual = interpreter::host;
    interpreter::host.seconds = [] { return 12.5; };
    // Scripts count dates in milliseconds: this times 1000, plus the 12.5 of stamp(), gives the
    // expected 1700000000012.5.
    interpreter::host.date = [] { return 1'700'000'000.0; };
    // Halfway through any range, so Std.random(10) gives 5.
    interpreter::host.random = [] { return 0.5; };
    const std::pair<std::string, std::string> cases[] = {
        {"[Math.floor(-1.5), Math.ceil(1.2), Math.round(2.5), Math.round(-2.5), Math.abs(-3)]", "[-2,2,3,-2,3]"},
        {"[Math.min(1, 2), Math.max(1, 2.5), Math.pow(2, 3), Math.isNaN(Math.NaN), Math.random()]",
         "[1,2.5,8,true,0.5]"},
        {"[Std.int(-1.9), Std.parseInt('12px'), Std.parseInt('px'), Std.parseFloat('1.5e1x'), Std.random(10)]",
         "[-1,12,null,15,5]"},
        {"Std.string([1, null, {a: true}]) + Std.isOfType([], Array) + Std.is('a', Int) + Std.isOfType(1, Float)",
         "[1,null,{a : true}]truefalsetrue"},
        {"using StringTools; ' a '.trim() + 'abc'.startsWith('ab') + 'a-b'.replace('-', '+') + '7'.lpad('0', 3)",
         "atruea+b007"},
        {"StringTools.hex(-1) + StringTools.hex(10, 4) + StringTools.urlEncode('a b&') + StringTools.htmlEscape('<')",
         "FFFFFFFF000Aa%20b%26&lt;"},
        {"StringTools.urlDecode(StringTools.urlEncode('é/100% +')) + StringTools.urlDecode('%4')", "é/100% +%4"},
        {"using Lambda; [1, 2, 3].fold((x, sum) -> x + sum, 0) + ['a' => 5].count() + [4, 5].find(x -> x > 4)", "12"},
        {"Lambda.exists([1, 2], x -> x == 2) + ' ' + Lambda.flatMap([1, 2], x -> [x, x])", "true [1,1,2,2]"},
        {"var r = {a: 1}; Reflect.setField(r, 'b', 2); Reflect.deleteField(r, 'a'); '' + Reflect.fields(r) + "
         "Reflect.field(r, 'b')",
         "[b]2"},
        {"Reflect.callMethod(null, Reflect.field({f: (a, b) -> a - b}, 'f'), [5, 3])", "2"},
        {"Reflect.makeVarArgs(all -> all.length)(1, 2, 3)", "3"},
        {"Type.getClassName(Type.getClass('a')) + Type.getClass({}) + Type.resolveClass('haxe.Nothing')",
         "Stringnullnull"},
        {"enum Tint { Red; Mix(a, b); } var mix = Mix(1, 2); "
         "[Type.enumIndex(mix), Type.enumConstructor(mix), Type.enumParameters(mix), Type.enumEq(mix, Mix(1, 2)), "
         "Type.createEnum(Tint, 'Red') == Red, Type.getEnumConstructs(Tint)]",
         "[1,Mix,[1,2],true,true,[Red,Mix]]"},
        {"switch (Type.typeof([])) { case TClass(c): Type.getClassName(c); case TInt: 'int'; case _: '?'; }", "Array"},
        {"var d = new Date(2024, 1, 28, 23, 59, 58); d.toString() + DateTools.getMonthDays(d) + d.getDay()",
         "2024-02-28 23:59:58293"},
        {"DateTools.format(DateTools.delta(Date.fromString('2024-02-28'), DateTools.days(2)), '%Y/%m/%d')",
         "2024/03/01"},
        {"Date.now().getTime() + haxe.Timer.stamp()", "1700000000012.5"},
        {"var r = ~/(\\w)(\\d)?/g; r.replace('a1 b', '<$1$2>') + r.match('é x2') + r.matchedPos().pos + "
         "r.split('a1,b').length",
         "<a1> <b>true03"},
        {"~/b+/i.map('abBc', r -> r.matched(0).length) + ~/x*/g.replace('ab', '-') + EReg.escape('a.b')",
         "a2c-a-b-a\\.b"},
        {"var b = new StringBuf(); b.add(1); b.add('é'); b.addChar(65); b.toString() + b.length", "1éA3"},
        {"haxe.Json.stringify(haxe.Json.parse('{\"a\": [1, 2.5, null]}'))", "{\"a\":[1,2.5,null]}"},
        {"haxe.Json.stringify([1, 2], (key, value) -> value == 2 ? 'two' : value)", "[1,\"two\"]"},
        {"var x = Xml.parse('<a><!-- no --><b k=\"1 &amp; 2\"/>text</a>').firstElement(); "
         "x.firstElement().get('k') + [for (e in x.elementsNamed('b')) e.nodeName] + x",
         "1 & 2[b]<a><!-- no --><b k=\"1 &amp; 2\"/>text</a>"},
        {"try Xml.parse('<a>\\n</b>') catch (e) e", "XML line 2: Unexpected </b>"},
        {"var l = new List(); l.add('0'.code); l.push(1); l.add(2); l.remove(1); '' + [for (x in l) x] + l.last() + "
         "l.length",
         "[48,2]22"},
        {"var m = new haxe.ds.IntMap(); m.set(5, 'a'); m[5] + new Map().exists(5) + new Array().length", "afalse0"},
        {"try { throw 5; } catch (e:haxe.Exception) { e.message + e; }", "55"},
        {"try { null.x; } catch (e) { e.message; }", "Null Object Reference: null has no x"},
        {"try sys.io.File.getContent('/etc/passwd') catch (e) 'no'", "no"},
        {"try sys.io.File.saveContent('mods/../../x', '') catch (e) 'no'", "no"},
        {"sys.FileSystem.exists('/etc/passwd')", "false"},
    };
    for (const auto& [code, result] : cases) {
        CAPTURE(code);
        CHECK(run(code) == result);
    }
    // Whatever asks the host for the time later would otherwise get a clock that stands still.
    interpreter::host = usual;
}

TEST_CASE("scripts find at once what they have made, and no more what they have deleted") {
    // Stands before the first write, so that it covers every file operation of the test.
    const TestFolder folder;
    files::write("mods/a.txt", "");
    // Has to come after the write, since adding a file renews the time of its folder. The folder
    // now looks long unchanged, and the script must notice its own changes all the same.
    std::filesystem::last_write_time("mods", std::filesystem::file_time_type::clock::now() - std::chrono::hours(1));
    // One script asks before and after its changes, so anything remembered from the first answers
    // would show: true and false have to become false and true.
    CHECK(run("import sys.FileSystem; var found = [FileSystem.exists('mods/a.txt'), FileSystem.exists('mods/b')]; "
              "FileSystem.deleteFile('mods/a.txt'); FileSystem.createDirectory('mods/b'); "
              "found.concat([FileSystem.exists('mods/a.txt'), FileSystem.exists('mods/b')]);") ==
          "[true,false,false,true]");
}
