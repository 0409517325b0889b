#pragma once

namespace vexillua {

// Runs first in every script. What would end or stop the whole game goes out: leaving the process, waiting for a
// keyboard, machine code and compiled Lua code, which nobody checks, and what runs beyond the reach of the time limit.
// `guard` makes a function that fails in time where calls within calls would fill the stack. `inside` finds a file of
// the game's content; for any other it answers nil and a message. `search` finds patterns and can be stopped.
inline constexpr const char* luaPrelude = R"lua(
local guard, inside, search = ...
local compile, create, open, rename, remove = load, coroutine.create, io.open, os.rename, os.remove
local isOpen, about = io.type, debug.getinfo
local ffi = require "ffi" -- a literal such as 1LL would load it, but not for a second time

newproxy, os.exit, os.execute, os.setlocale, io.popen, package.loadlib = nil
io.stdin = nil
io.input("/dev/null")
getmetatable(io.stdout).__metatable = false

function io.open(path, mode)
    local file, problem = inside(path)
    if file then return open(file, mode) end
    return nil, problem
end
function os.tmpname() return "/tmp/lua" end -- Lua's own makes a file there; this is a name, and out of reach
function os.remove(path)
    local file, problem = inside(path)
    if file then return remove(file) end
    return nil, problem
end
function os.rename(old, new)
    local from, problem = inside(old)
    local to, other = inside(new)
    if from and to then return rename(from, to) end
    return nil, problem or other
end
for _, name in ipairs {"lines", "input", "output"} do
    local call = io[name]
    io[name] = function(file, ...)
        if file == nil or isOpen(file) then return call(file, ...) end
        local path, problem = inside(file)
        if path then return call(path, ...) end
        error(problem, 2)
    end
end

debug = {traceback = debug.traceback}
-- All but the function itself: it may be one that this here replaces.
function debug.getinfo(at, ...)
    local info = about(type(at) == "number" and at + 1 or at, ...)
    if info then info.func = nil end
    return info
end
jit = {version = jit.version, version_num = jit.version_num, os = jit.os, arch = jit.arch}
package.loaded.debug, package.loaded.jit = debug, jit
for _, name in ipairs {"ffi", "jit.opt", "jit.util", "jit.profile", "string.buffer"} do
    package.loaded[name], package.preload[name] = nil
end

-- Pieces are put together first: the compiler would call for them from within itself.
function load(code, name, mode, ...)
    if type(code) == "function" then
        local parts = {}
        for part in code do
            if part == "" then break end
            parts[#parts + 1] = part
        end
        code, name = table.concat(parts), name or "=(load)"
    end
    return compile(code, name, "t", ...)
end
loadstring = load

function loadfile(path, mode, ...)
    local file, problem = io.open(path)
    if not file then return nil, problem end
    local code = file:read("*a")
    file:close()
    return load(code or "", "@" .. path, "t", ...)
end
function dofile(path) return assert(loadfile(path))() end
function package.searchpath(name, path, separator, with)
    local tried = ""
    name = name:gsub((separator or "."):gsub("%p", "%%%0"), with or "/")
    for template in path:gmatch("[^;]+") do
        local place = template:gsub("%?", (name:gsub("%%", "%%%%")))
        local file = io.open(place)
        if file then
            file:close()
            return place
        end
        tried = tried .. "\n\tno file '" .. place .. "'"
    end
    return nil, tried
end
package.loaders = {package.loaders[1], function(name)
    local path, tried = package.searchpath(name, package.path)
    return path and assert(loadfile(path)) or tried
end}

-- Some searches take longer the more the pattern repeats and the longer the text is. Those may need to be stopped.
local replace, sub, concat, sort = guard(string.gsub), string.sub, table.concat, table.sort
local select, type, error, tonumber, unpack = select, type, error, tonumber, unpack
string.gsub = replace

local careful = {}
function careful.find(text, pattern, from, plain)
    return search(text, pattern, from, true, plain)
end
local function matched(text, first, last, ...)
    if not first then return nil end
    if select("#", ...) > 0 then return ... end
    return sub(text, first, last)
end
function careful.match(text, pattern, from) return matched(text, search(text, pattern, from, true)) end
function careful.gmatch(text, pattern)
    local from = 1
    local function step(first, last, ...)
        from = not first and #text + 2 or last < first and first + 1 or last + 1
        return matched(text, first, last, ...)
    end
    return function()
        if from <= #text + 1 then return step(search(text, pattern, from)) end
    end
end
function careful.gsub(text, pattern, with, most)
    local function replacement(whole, found)
        if type(with) == "table" then return with[found[3] or whole] end
        if type(with) == "function" then
            if found[3] then return with(unpack(found, 3)) end
            return with(whole)
        end
        return (replace(with, "%%(.)", function(sign)
            local index = tonumber(sign)
            if not index then return sign end
            if index == 0 or index == 1 and not found[3] then return whole end
            return found[index + 2] or error("invalid capture index", 0)
        end))
    end
    local parts, at, count, anchored = {}, 1, 0, sub(pattern, 1, 1) == "^"
    while at <= #text + 1 and count < (most or 1 / 0) and not (anchored and count > 0) do
        local found = {search(text, pattern, at, true)}
        local first, last = found[1], found[2]
        if not first then break end
        local whole = sub(text, first, last)
        count = count + 1
        parts[#parts + 1] = sub(text, at, first - 1) .. (replacement(whole, found) or whole)
        if last < first then parts[#parts + 1] = sub(text, first, first) end
        at = last < first and first + 1 or last + 1
    end
    return concat(parts) .. sub(text, at), count
end

local powers = setmetatable({}, {__index = function(known, pattern)
    known[pattern] = select(2, replace(pattern, "[-*+]", "")) + 1
    return known[pattern]
end})
for name, stoppable in pairs(careful) do
    local quick = string[name]
    string[name] = function(text, pattern, ...)
        local isShort = type(text) ~= "string" or type(pattern) ~= "string" or (#text) ^ powers[pattern] * #pattern < 1e9
        return (isShort and quick or stoppable)(text, pattern, ...)
    end
end

-- Only what compares in Lua can be stopped.
function table.sort(list, isBefore)
    return sort(list, isBefore or #list > 10000 and function(a, b) return a < b end or nil)
end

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

return ffi
)lua";

} // namespace vexillua
