/*
 * Runs small scripts and compares what they give, as text, with tables of expected results and
 * error messages. Later tests go through tea::SScript and look at what outlives one piece of code:
 * variables, names found outside the script, functions handed to the host and objects left behind.
 * Two pieces of shared state matter there. Tests that change interpreter::host copy it first and
 * assign the copy back at the end, and Object::alive is compared before and after to find objects
 * that nothing has freed.
 */
#include "interpreter/Host.hpp"
#include "interpreter/SScript.hpp"

#include <doctest/doctest.h>

using interpreter::Script;

namespace {
// What a script gives, or the first line of its error.
std::string run(const std::string& code) {
    // A new Script for each call keeps the variables and functions of one case out of the next.
    // Its name is what the expected errors begin with, as in "test.hx:1:".
    Script script("test.hx");
    script.preset();
    try {
        // The result becomes text inside the try, so an Error thrown on the way there counts as
        // the answer too.
        return script.run(code).toString();
    } catch (const Error& error) {
        const std::string message = error.what();
        // Cuts off the lines that name the functions an error went through. Without a line break,
        // find gives npos and substr keeps the whole message.
        return message.substr(0, message.find('\n'));
    }
}
} // namespace

// Comparing text hides types: the number 5 and the text '5' look the same, so cases about types
// use `is` or ==. A piece of code gives its last expression, or stops early at a return (`return
// 5; 6` gives 5), while a function gives only what it returns: `function f() { 5; } f()` is null.
TEST_CASE("what scripts compute") {
    // Some rows traced. % binds tighter than *, so `2 * 3 % 2` is 2 * (3 % 2) = 2, where C++ gives
    // 0. Whole numbers wrap at 32 bits: 65536 * 65536 is 0. Operands are read from left to right:
    // `i + i++ + i` from 1 is 1 + 1 + 2 = 4, and `a + more() + a` is 1 + 3 + 3 = 7. The long row
    // of assignments takes a through 2, 16, 17, 17, 18, 9 and 4.
    const std::pair<std::string, std::string> cases[] = {
        // Numbers
        {"1 + 2 * 3 - 4 % 3", "6"},
        {"7 / 2", "3.5"},
        {"6 / 2", "3"},
        {"-7 % 3", "-1"},
        {"2147483647 + 1", "-2147483648"},
        {"7 % haxe.Json.parse('4294967296')", "7"}, // 0 in 32 bits
        {"(1 << 31) % haxe.Json.parse('4294967295')", "0"},
        {"[for (i in (1 << 31)...(1 << 31) + 2) i].length", "2"},
        {"65536 * 65536", "0"},
        {"0xFF8800 | 1_000", "16747496"},
        {".5 + 1e3 + 1.5", "1002"},
        {"-8 >>> 28", "15"},
        {"-8 >> 1", "-4"},
        {"1 << 4 | 1", "17"},
        {"~5", "-6"},
        {"1 == 1.0", "true"},
        {"2 * 3 % 2", "2"},
        {"10 - 2 - 3", "5"},
        {"var a = 1; a += 2; a *= 5; a -= 1; a /= 2; a", "7"},
        {"var a = 6; a %= 4; a <<= 3; a |= 1; a &= 0xF1; a ^= 3; a >>= 1; a >>>= 1; a", "4"},
        {"var i = 5; i++ + i", "11"},
        {"var i = 5; ++i * 2 + i--", "18"},
        {"function f() { var i = 1; return i + i++ + i; } f()", "4"},
        {"var m:Map<String, Int> = [], l:Array<Int> = []; m['a'] = 1; l.push(2); m.get('a') + l[0]", "3"},
        // Texts
        {"'a' + 1 + null + 1.5 + [1, 2] + {a: 1}", "a1null1.5[1,2]{a : 1}"},
        {"var name = 'x'; '$name ${name + \"y\"} $$ ${[for (i in 0...3) i].length}'", "x xy $ 3"},
        {"'a\\tb\\x41\\u0042\\u{1F600}\\''", "a\tbAB😀'"},
        {"1 + 2 + 'a'", "3a"},
        {"'b' > 'a'", "true"},
        {"\"two\nlines\".length", "9"},
        {"'x'.toUpperCase().charCodeAt(0)", "88"},
        // Lists, maps, records
        {"var a = [1, 2]; a[3] = 4; a", "[1,2,null,4]"},
        {"[1, 2][5]", "null"},
        {"var m = ['a' => 1, 'b' => 2]; m['c'] = 3; m['a'] + m.get('c')", "4"},
        {"var r = {a: 1, 'two words': 2}; r.b = r.a + 1; r", "{a : 1, two words : 2, b : 2}"},
        {"{a: 1}.c", "null"},
        {"function a(r) { r.b = 1; return r.a; } var r = {c: 0, a: 3}; var seen = [a({a: 2}), a(r), a({c: 4}), a(r)];"
         "Reflect.deleteField(r, 'a'); seen.push(a(r)); r.a = 5; seen.push(a(r)); seen",
         "[2,3,null,3,null,5]"},
        {"[for (x in [3, 0, 4]) if (x > 0) x * 2]", "[6,8]"},
        {"[for (x in 0...2) for (y in 0...2) x * 2 + y]", "[0,1,2,3]"},
        {"[for (x in ['a', 'b']) x => x + x]", "[a => aa, b => bb]"},
        {"var i = 0; [while (i < 3) i++]", "[0,1,2]"},
        {"var sum = 0; for (key => value in ['a' => 1, 'b' => 2]) sum += value * key.charCodeAt(0); sum", "293"},
        {"var sum = 0; for (i => x in [5, 6]) sum += i * x; for (x in ['a' => 4]) sum += x; sum", "10"},
        {"var all = ''; for (k in ['x' => 1, 'y' => 2].keys()) all += k; all", "xy"},
        // Everything is an expression
        {"var x = if (1 > 2) 'a' else 'b'; x", "b"},
        {"var x = { var y = 2; y * 2; }; x", "4"},
        {"true ? false ? 1 : 2 : 3", "2"},
        {"null ?? 5", "5"},
        {"var a = null; a ?\?= 3; a ?\?= 4; a", "3"},
        {"var a = null; a?.b.c()", "null"},
        {"var a = {b: null}; a?.b?.c", "null"},
        {"!(1 < 2) || 2 >= 2 && 'a' != 'b'", "true"},
        {"var f = null; if (f) 1 else 2", "2"},
        {"5 is Int && 'a' is String && !(5 is String) && 1.5 is Float", "true"},
        {"cast(5, Int) + cast 5 + untyped 5", "15"},
        // Functions
        {"function f(a, ?b, c = 3, ...rest) return [a, b, c, rest.length]; '' + f(1) + f(1, 2, 4, 5, 6)",
         "[1,null,3,0][1,2,4,2]"},
        {"function fib(n) return n < 2 ? n : fib(n - 1) + fib(n - 2); fib(15)", "610"},
        {"early(); function early() return 5;", "5"},
        {"var add = (a, b) -> a + b; var twice = x -> x * 2; twice(add(1, 2))", "6"},
        {"var f = function(x:Int):Int { return x; }; f(1, 2, 3)", "1"},
        {"function f() { 5; } f()", "null"},
        {"function count() { var n = 0; return () -> ++n; } var a = count(), b = count(); a(); a(); b() + a()", "4"},
        {"var all = [for (i in 0...3) () -> i]; all[0]() + all[2]()", "2"},
        {"function f() { var x = 1; var g = () -> x; x = 5; return g(); } f()", "5"},
        {"function f() { function even(n) return n == 0 ? true : !even(n - 1); return even(7); } f()", "false"},
        {"function f() { var x = 1; function g() { x = 10; return 1; } return x + g() + x; } f()", "12"},
        {"var test = 1; function f() { var test = {Theatre: 6}; return test.Theatre; } [f(), test.Theatre == null]",
         "[6,false]"},
        {"var get; function f() { var n = 5; get = () -> n; return n; } f() + get()", "10"},
        {"var a = 1; function more() return a *= 3; a + more() + a", "7"},
        {"var a = 1; var get = () -> a; var a = 2; get()", "2"},
        {"[3, 1, 2].map(x -> x * 2).filter(x -> x > 2).join('-')", "6-4"},
        {"var a = [3, 1, 2]; a.sort((x, y) -> x - y); a", "[1,2,3]"},
        {"var push = [1].push; push(5)", "2"},
        {"function f(a, b, c) return a + b + c; f.bind('a')('b', 'c') + f.bind(_, 'y')('x', 'z') + f.bind()(1, 2, 3)",
         "abcxyz6"},
        // Loops
        {"var s = 0; for (i in 0...10) { if (i == 3) continue; if (i == 6) break; s += i; } s", "12"},
        {"var i = 0; do i++ while (i < 5); i", "5"},
        {"var i = 0; while (true) if (++i > 9) break; i", "10"},
        {"var s = 0; for (i in 0...3) { i = 5; s += i; } s", "15"},
        {"for (i in 5...0) trace('never'); 1", "1"},
        // Switch
        {"function f(n) return switch (n) { case 0: 'none'; case 1, 2: 'few'; case x if (x > 100): 'many ' + x; "
         "default: 'some'; }; [for (n in [0, 2, 101, 50]) f(n)]",
         "[none,few,many 101,some]"},
        {"switch ([1, 'a']) { case [1, 'b']: 1; case [x, 'a' | 'c']: x + 1; case _: 3; }", "2"},
        {"switch ({kind: 'b', size: 4}) { case {kind: 'a'}: 1; case {kind: 'b', size: s}: s; }", "4"},
        {"enum Shape { Dot; Circle(radius:Float); } function f(s) return switch (s) { case Dot: 0; case Circle(r): r; "
         "} "
         "f(Dot) + f(Circle(5)) + f(Shape.Circle(1))",
         "6"},
        {"switch ('z') { case 'a': 1; }", "null"},
        {"switch ([4, 5]) { case x = [2 | 4, y = 5]: x.length + y; default: 0; }", "7"},
        {"function half(n) return n / 2; switch (8) { case half(_) => 3: 'six'; case half(_) => h: h; }", "4"},
        {"enum Shape { Dot; Circle(r:Float); Line; } '' + Shape.createAll() + Shape.createByName('Circle', [2])",
         "[Dot,Line]Circle(2)"},
        {"enum Shape { Dot; Circle(r:Float); } function f(s) return switch (s) { case Dot(x): x; case Circle(r, s): s; "
         "} '' + f(Dot) + f(Circle(5))",
         "nullnull"},
        // Errors that are caught
        {"try { throw 'a'; } catch (e:Int) { 1; } catch (e:String) { e + 'b'; }", "ab"},
        {"try { null.x; } catch (e) { 'caught'; }", "caught"},
        {"function f() { try { return g(); } catch (e) { return e.code; } } function g() throw {code: 5}; f()", "5"},
        {"var s = 0; for (i in 0...5) try { if (i % 2 == 0) continue; throw i; } catch (e) s += e; s", "4"},
        {"try { try throw 1 catch (e:String) 2; } catch (e) 3", "3"},
        // Text that is read over
        {"package a.b; import haxe.Nothing; @:keep typedef X = {a:Int}; enum abstract Y(Int) { var A = 1; } 1", "1"},
        {"import haxe.Json.Timer; import Math.PI; Timer.stamp() > 0 && PI > 3", "true"},
        {"#if (windows && !linux || html5) 1 #elseif desktop 2 #else 3 #end", "2"},
        {"// comment\n/* more */ var x:Map<String, Array<Int>>= ['a' => [1]]; x['a'][0]", "1"},
        {"public static inline function f<T>(x:T->Void, y:{a:Int}):Array<T> return 7; f()", "7"},
        {"", "null"},
        {"function f() { return; } f()", "null"},
        {"return 5; 6", "5"},
        {"if (true) { 1; } -1", "-1"},
        {"var a = 1; if (a == 1) a = 2; else a = 3; a", "2"},
    };
    // Closures share variables, yet each round of a for loop has its own: all[0]() + all[2]() is 0
    // + 2. Likewise each count() has its own n, so b() + a() is 1 + 3. A second `var a` at the top
    // level goes on with the same variable, which is why get() sees 2.
    for (const auto& [code, result] : cases) {
        // Shows the script next to a failed CHECK, as the cases have no names.
        CAPTURE(code);
        CHECK(run(code) == result);
    }
}

TEST_CASE("errors say where and what") {
    const std::pair<std::string, std::string> cases[] = {
        {"var x = ;", "test.hx:1: Expected an expression but found ;"},
        {"1;\n\nfoo(1 2)", "test.hx:3: Expected , but found 2"},
        {"if (a { }", "test.hx:1: Expected ) but found {"},
        {"var s = 'abc\n\n", "test.hx:1: This text has no end: expected '"},
        {"\n/* no end", "test.hx:2: This comment has no end: expected */"},
        {"function f() {\n", "test.hx:2: Expected } but found the end"},
        {"class Foo extends Bar {}",
         "test.hx:1: A script can't have classes of its own: expected functions and variables"},
        {"nothing", "test.hx:1: Unknown name: nothing"},
        {"\nnothing = 5", "test.hx:2: Unknown name: nothing"},
        {"null.x", "test.hx:1: Null Object Reference: null has no x"},
        {"'a'.nothing()", "test.hx:1: String has no method nothing"},
        {"({}) - 1", "test.hx:1: Expected a number but found Record"},
        {"throw {a: 1}", "test.hx:1: {a : 1}"},
        {"5()", "test.hx:1: Not a function: 5"},
        {"break", "test.hx:1: break belongs into a loop"},
        {"5 = 6", "test.hx:1: Only names, fields and entries can be assigned"},
        {"function f() f(); f()", "test.hx:1: Stack overflow"},
        {"#if desktop 1", "test.hx:1: #if without #end"},
    };
    for (const auto& [code, result] : cases) {
        CAPTURE(code);
        CHECK(run(code) == result);
    }
}

// --- The host's side ---

namespace {
// Plays an object of the game. Scripts use its fields, and callBack leads from the script through
// C++ into the script again. score and hidden start with different numbers, so a result tells
// which of them a name found.
struct Theatre : Object {
    int score = 5, hidden = 1;
    Ref<Theatre> next;
    List<Value> heard;
    void hear(const Value& what) { heard.push(what); }
    // Passes two arguments whatever the function takes: `(a, b, c) -> sum = a + b` makes sum 3,
    // and `() -> deep(stage)` ignores both.
    void callBack(const Function& call) { call(1, 2); }
};
} // namespace
// Scripts reach these members by name. The dotted name is also used in the first table, where a
// local variable called test has to win over it inside f.
CLASS(Theatre, "test.Theatre", Object) { MEMBERS(score, hidden, next, heard, hear, callBack); }

TEST_CASE("a script keeps what it knows between pieces of code and calls") {
    // Making the object already runs the code, so n is 1 and add exists before the first call.
    const auto script = make<tea::SScript>("var n = 1; function add(by = 1) { n += by; return n; }");
    REQUIRE(!script->parsingException);
    CHECK(script->exists("add"));
    CHECK(!script->exists("other"));
    CHECK(script->call("add", {5})->returnValue == Value(6));
    // n is read before add changes it: 6 * 7 = 42.
    script->doString("n * add()");
    CHECK(script->returnValue == Value(42));
    // Code that can't be read resets returnValue to null but leaves the variables alone: n is
    // still 7, so the next add gives 8.
    script->doString("n +");
    CHECK(script->parsingException->message == "line 1: Expected an expression but found the end");
    CHECK(script->returnValue.isNull());
    CHECK(script->call("add")->returnValue == Value(8));
    // `if` is a word of the language, so it can't be the name of a variable.
    CHECK_THROWS_AS(script->set("if", 1), Error);
    // Runs a second piece of code while the first is still under way. It turns own from 3 into 6,
    // and both the outer code and its new function must see that: 6 + 6 = 12.
    script->set("more", Function([&] { script->doString("var own = own * 2;"); }));
    script->doString("var own = 3; more(); own + (() -> own)()");
    CHECK(script->returnValue == Value(12));
}

TEST_CASE("a failed call names the functions it went through") {
    const auto script =
        make<tea::SScript>("function inner(x)\n  return x.y;\nfunction outer()\n  return inner(null) + 1;");
    // A failed call throws nothing into C++. The error waits in the result, next to the name that
    // was called.
    const auto result = script->call("outer");
    CHECK(!result->succeeded);
    CHECK(result->calledFunction == "outer");
    REQUIRE(result->exceptions.size() == 1);
    CHECK(result->exceptions[0]->message ==
          "line 2: Null Object Reference: null has no y\n    in inner, line 2\n    in outer, line 4");
    CHECK(!script->call("nothing")->succeeded);
}

TEST_CASE("names fall back to shared ones and the special object") {
    const auto stage = make<Theatre>();
    // Names are looked up when a function runs, so this code loads although score, hidden, hear
    // and common don't exist yet.
    const auto script =
        make<tea::SScript>("function get() return score; function all() return hidden; function f() hear(1);"
                           "function write() { score = 7; common = 8; }");
    CHECK(!script->call("get")->succeeded);
    // With false the object's methods stay out of reach, so hear(1) fails, and so do the fields in
    // the list. score is neither and is found.
    script->setSpecialObject(stage, false, {"hidden"});
    CHECK(script->call("get")->returnValue == Value(5));
    CHECK(!script->call("all")->succeeded);
    CHECK(!script->call("f")->succeeded);
    // Setting the object again without these arguments lifts both limits.
    script->setSpecialObject(stage);
    CHECK(script->call("f")->succeeded);
    CHECK(script->call("all")->returnValue == Value(1));
    tea::SScript::globalVariables.set("common", 1);
    // Assignments find their target as reads do: score ends up in the object and common in the
    // shared variables, instead of in new variables of the script.
    CHECK(script->call("write")->succeeded);
    CHECK(stage->score == 7);
    CHECK(tea::SScript::globalVariables.get("common") == Value(8));
    // The shared variables don't belong to this script, so the entry would stay behind when the
    // script goes.
    tea::SScript::globalVariables.remove("common");
    // A variable of the script comes before the object's field: get now gives 9, where the field
    // gave 7.
    script->set("score", 9);
    CHECK(script->call("get")->returnValue == Value(9));
}

TEST_CASE("scripts and objects call each other") {
    const auto stage = make<Theatre>();
    // In f, callBack passes 1 and 2, so 3 is pushed. score becomes 5 + 1.5 = 6.5, which the int
    // field keeps as 6. The method taken from stage stays bound to it, so hear('x') adds to the
    // same list.
    const auto script =
        make<tea::SScript>("function f(stage) { var sum = 0; stage.callBack((a, b, c) -> sum = a + b);"
                           "stage.heard.push(sum); stage.score += 1.5; var hear = stage.hear; hear('x'); }"
                           "function deep(stage) stage.callBack(() -> deep(stage));"
                           "function lose(stage) { var f = () -> stage; null.x = f; }"
                           "function fail(stage) try stage.callBack(() -> { throw 'up'; }) catch (e) return e;");
    CHECK(script->call("f", {stage})->succeeded);
    CHECK(Value(stage->heard).toString() == "[3,x]");
    CHECK(stage->score == 6);
    // Each round passes through C++, so the limit on depth has to hold across script and host
    // together.
    CHECK(!script->call("deep", {stage})->succeeded);
    // The thrown text crosses the C++ frame of callBack and reaches the script's catch as the same
    // value, without a line number added.
    CHECK(script->call("fail", {stage})->returnValue == Value("up"));
    // Counted only now, after the calls above have left whatever they leave.
    const int alive = Object::alive;
    // The call gets the only reference to the new object, so a failure has to let go of its
    // arguments. Here no function is even found.
    CHECK(!script->call("nothing", {make<Stage>()})->succeeded);
    // Here the function fails while its closure f still holds the object.
    CHECK(!script->call("lose", {make<Stage>()})->succeeded);
    CHECK(Object::alive == alive);
}

TEST_CASE("an error in a function that the game calls back is reported, no more") {
    const interpreter::Host usual = interpreter::host;
    std::string heard;
    // The function refers to the local heard, so the old host must be back before this test
    // returns.
    interpreter::host.report = [&](const std::string& error) { heard = error; };
    const auto script = make<tea::SScript>("return () -> null.x;");
    // Called from C++, the function has no script around it that could catch the error. It goes to
    // report, and the caller gets null.
    CHECK(script->returnValue.invoke().isNull());
    CHECK(heard.starts_with("line 1: Null Object Reference"));
    interpreter::host = usual;
}

TEST_CASE("a script may end while it runs") {
    const auto stage = make<Theatre>();
    auto script = make<tea::SScript>("var x = 1; function f() { end(); x = 2; return x; } function g() return 5;");
    Value g = script->call("f")->returnValue; // without `end`, an error
    // destroy is called from inside f, which afterwards still assigns and reads x, so the
    // variables must last until f is done. The lambda holds script by reference and doesn't own
    // it, which avoids a circle between the two.
    script->set("end", Function([&] { script->destroy(); }));
    // end isn't called here, so the script is still whole, even after the failed call of f.
    g = script->call("g")->returnValue;
    CHECK(g == Value(5));
    CHECK(script->call("f")->returnValue == Value(2));
    CHECK(!script->exists("g"));
    CHECK(!script->call("g")->succeeded);
}

TEST_CASE("functions of an ended script do nothing") {
    auto script = make<tea::SScript>("var n = 5; function f() return n; f; return f;");
    // The host keeps the function longer than the script lives. After destroy, invoke has to give
    // null instead of reaching for n.
    const Value function = script->returnValue;
    CHECK(function.invoke() == Value(5));
    script->destroy();
    CHECK(function.invoke().isNull());
}

TEST_CASE("what a script made in circles ends with it") {
    const int before = Object::alive;
    {
        // Builds several circles: a record that is its own next, a list that contains itself and
        // its record, a function that refers to itself, and one in the list that refers to the
        // record. Counting references alone would never free them.
        const auto script =
            make<tea::SScript>("function f(stage) { var me = {next: null, list: [], stage: stage}; me.next = me;"
                               "me.list.push(me.list); me.list.push(me); var g = () -> g; var h = () -> me;"
                               "me.list.push(h); return me; }");
        script->call("f", {make<Theatre>()});
        // The result of the first call is dropped at once and this one is held, so destroy meets
        // both kinds.
        const Value kept = script->call("f", {make<Theatre>()})->returnValue;
        script->destroy();
        CHECK(Object::alive > before);
        CHECK(kept.get("list").size() == 3); // what the game still holds stays whole
        // The script no longer looks after the record, so its circles are cut by hand. After that,
        // letting go of kept frees the rest.
        kept.set("next", {});
        kept.get("list").call("resize", {0});
    }
    // Compared after the block, when script and kept are gone too.
    CHECK(Object::alive == before);
}

TEST_CASE("functions in circles go between frames") {
    // g refers to itself and to stage, so each call leaves a circle that holds a Theatre.
    const auto script = make<tea::SScript>("function f(stage) { function g() return [g, stage].length; return g(); }");
    const int before = Object::alive;
    for (int i = 0; i < 30'000; ++i) script->call("f", {make<Theatre>()});
    // Nothing destroys the script here. If circles stayed until its end, at least 30'000 Theatres
    // would be left, so a lower count shows that they go in between.
    CHECK(Object::alive < before + 20'000);
}

TEST_CASE("no script can stop the game") {
    const interpreter::Host usual = interpreter::host;
    interpreter::host.mostMemory = 300 << 20;
    // Two of these catch errors and carry on, so the stop must not be something a script can
    // catch. The third also catches its stack overflows and calls itself again, which multiplies
    // the calls at each depth.
    const std::pair<std::string, std::string> endless[] = {
        {"while (true) {}", "test.hx:1: This script was stopped because it doesn't end"},
        {"while (true) try { while (true) {} } catch (e) {}",
         "test.hx:1: This script was stopped because it doesn't end"},
        {"function f() { try f() catch (e) f(); f(); } f()",
         "test.hx:1: This script was stopped because it doesn't end"},
    };
    // "1+1+1" has no brackets, but each + takes all that stands before it as its left side, so
    // 100'000 repeats nest as deeply as 100'000 brackets.
    const auto often = [](std::string code, std::string_view more) {
        for (int i = 0; i < 100'000; ++i) code += more;
        return code;
    };
    // Growth is quick: concat doubles the list each round, and replace squares the length of the
    // text, from 2 to 4, 16 and 256. Chains of 100'000 lists or functions must be freed without
    // one nested call per link. Values that contain themselves must still turn into a short text.
    // Code that is itself nested too deeply fails while it is read, so its message has no line.
    const std::pair<std::string, std::string> large[] = {
        {"var a = [1]; while (true) a = a.concat(a)",
         "test.hx:1: This script was stopped because it takes too much memory"},
        {"var s = 'ab'; while (true) s += s", "test.hx:1: This text is too long"},
        {"var s = 'aa'; while (true) s = StringTools.replace(s, 'a', s)", "test.hx:1: This text is too long"},
        {"[][1e9] = 1", "test.hx:1: A list can't be that long: 1000000000"},
        {"var a = []; for (i in 0...100000) a = [a]; a = null; 1", "1"},
        {"var f = () -> 0; for (i in 0...100000) { var g = f; f = () -> g; } f = null; 1", "1"},
        {"var l = new List(); l.add(l); var short = ('' + l).length < 1000; l.clear(); short", "true"},
        {"var e = new haxe.Exception(1); e.value = e; var text = '' + e; e.value = null; text", "..."},
        {"var x = Xml.createElement('a'); for (i in 0...100000) { var y = Xml.createElement('a'); y.addChild(x); x = "
         "y; } "
         "'' + x",
         "test.hx:1: Nested too deeply"},
        {"Xml.parse([for (i in 0...100000) '<a>'].join(''))", "test.hx:1: Nested too deeply"},
        {std::string(100'000, '('), "Nested too deeply"},
        {std::string(100'000, '['), "Nested too deeply"},
        {std::string(100'000, '{'), "Nested too deeply"},
        {std::string(100'000, '-') + "1", "Nested too deeply"},
        {std::string(100'000, '!') + "1", "Nested too deeply"},
        {often("1", "+1"), "Nested too deeply"},
        {often("a", ".a"), "Nested too deeply"},
    };
    // Takes any array, as the two tables differ in length and so in type.
    const auto check = [](const auto& cases) {
        for (const auto& [code, result] : cases) {
            // Some of these scripts have 100'000 characters or more, so a failure shows only the
            // start.
            CAPTURE(code.substr(0, 100));
            CHECK(run(code) == result);
        }
    };
    interpreter::host.longestCall = 60; // these end by themselves, on a slow machine too
    check(large);
    // These run until the limit stops them, so a short one keeps the test quick.
    interpreter::host.longestCall = 0.2;
    check(endless);
    interpreter::host = usual;
}
