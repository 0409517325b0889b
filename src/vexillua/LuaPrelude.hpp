#pragma once

namespace vexillua {

// Runs first in every script. What would end or stop the whole game goes out: leaving the process, waiting for a
// keyboard, machine code and compiled Lua code, which nobody checks, and what runs beyond the reach of the time limit.
// `guard` makes a function that fails in time where calls within calls would fill the stack.
inline constexpr const char* luaPrelude = R"lua(
local guard = ...
local compile, open, create = load, io.open, coroutine.create

newproxy, os.exit, os.execute, os.setlocale, io.popen, package.loadlib = nil
io.stdin = nil
io.input("/dev/null")
getmetatable(io.stdout).__metatable = false
debug = {traceback = debug.traceback, getinfo = debug.getinfo}
jit = {version = jit.version, version_num = jit.version_num, os = jit.os, arch = jit.arch}
package.loaded.debug, package.loaded.jit = debug, jit
for _, name in ipairs {"ffi", "jit.opt", "jit.util", "jit.profile", "string.buffer"} do
    package.loaded[name], package.preload[name] = nil
end

function load(code, name, mode, ...) return compile(code, name, "t", ...) end
loadstring = load

function loadfile(path, mode, ...)
    local file, problem = open(path)
    if not file then return nil, problem end
    local code = file:read("*a")
    file:close()
    return load(code or "", "@" .. path, "t", ...)
end
function dofile(path) return assert(loadfile(path))() end
package.loaders = {package.loaders[1], function(name)
    local path, tried = package.searchpath(name, package.path)
    return path and assert(loadfile(path)) or tried
end}

string.gsub = guard(string.gsub)
coroutine.resume = guard(coroutine.resume)
local resume = coroutine.resume
local function pass(works, ...)
    if works then return ... end
    error(..., 0)
end
function coroutine.wrap(code)
    local thread = create(code)
    return function(...) return pass(resume(thread, ...)) end
end
)lua";

} // namespace vexillua
