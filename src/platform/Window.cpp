/*
 * Opens an SDL window with an OpenGL 2.1 context, passes its events on and shows what was drawn.
 * The constructor starts SDL's video part, checks which driver it got and then lets `open` make
 * the window and the context; if a step after the start fails, `close` undoes what there is. The
 * other methods ask SDL or tell it directly and keep no copy of the window's state, so they need
 * the window to be open.
 */
#include "platform/Window.hpp"
#include <algorithm>
#include <epoxy/gl.h>
#include <fmt/format.h>
#include <stdexcept>

namespace platform {

static uint32_t flagsOf(const Window::Attributes& attributes) {
    const std::pair<bool, uint32_t> flags[] = {
        {true, SDL_WINDOW_OPENGL},
        {attributes.resizable, SDL_WINDOW_RESIZABLE},
        {attributes.fullscreen, SDL_WINDOW_FULLSCREEN_DESKTOP},
        {attributes.borderless, SDL_WINDOW_BORDERLESS},
        {attributes.maximized, SDL_WINDOW_MAXIMIZED},
        {attributes.minimized, SDL_WINDOW_MINIMIZED},
        {attributes.hidden, SDL_WINDOW_HIDDEN},
        {attributes.alwaysOnTop, SDL_WINDOW_ALWAYS_ON_TOP},
    };
    uint32_t result = 0;
    for (const auto& [wanted, flag] : flags) result |= wanted ? flag : 0;
    return result;
}

Window::Window(const Attributes& attributes)
    : offscreen(attributes.offscreen) {
    // Has to come before SDL_InitSubSystem, which picks the driver. The override priority wins
    // even over the environment variable.
    if (attributes.offscreen) SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
        throw std::runtime_error(fmt::format("There is no display to open the window on ({})", SDL_GetError()));
    // SDL would go on without anybody seeing it.
    const std::string driver = SDL_GetCurrentVideoDriver();
    // If the environment names a driver, that is a choice, and even one without a display is
    // accepted.
    if (!attributes.offscreen && !SDL_getenv("SDL_VIDEODRIVER") && (driver == "offscreen" || driver == "dummy")) {
        close();
        throw std::runtime_error("There is no display to open the window on. Start the game from a desktop");
    }
    try {
        open(attributes);
    } catch (...) {
        // The destructor doesn't run for an object whose constructor throws, so the clean-up
        // happens here. The message already holds SDL's error text from before.
        close();
        throw;
    }
}

void Window::open(const Attributes& attributes) {
    // These only count for windows and contexts made afterwards, so they come before
    // SDL_CreateWindow.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 1);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    SDL_GL_SetAttribute(SDL_GL_DOUBLEBUFFER, 1);
    window = SDL_CreateWindow(attributes.title.c_str(), attributes.x, attributes.y, attributes.width, attributes.height,
                              flagsOf(attributes));
    if (!window) throw std::runtime_error(fmt::format("The window can't be opened: {}", SDL_GetError()));
    context = SDL_GL_CreateContext(window);
    if (!context) throw std::runtime_error(fmt::format("This display can't do OpenGL 2.1: {}", SDL_GetError()));
    // Needs a current context; SDL_GL_CreateContext has just made this one current. If the driver
    // refuses the interval, the window still opens.
    SDL_GL_SetSwapInterval(attributes.vsync ? 1 : 0);
    SDL_EventState(SDL_SYSWMEVENT, SDL_ENABLE); // they know when a key was pressed
}

// Also ends a half-finished opening: what is null is skipped. The context goes before its window,
// and both before the video part.
void Window::close() {
    if (context) SDL_GL_DeleteContext(context);
    if (window) SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

Window::~Window() { close(); }

// Asks for the area to draw on, in pixels, while `resize` takes SDL's window units.
int Window::width() const {
    int width = 0;
    SDL_GL_GetDrawableSize(window, &width, nullptr);
    return width;
}

int Window::height() const {
    int height = 0;
    SDL_GL_GetDrawableSize(window, nullptr, &height);
    return height;
}

// 0 means unknown: either the question failed, or SDL itself has no rate for the display.
int Window::refreshRate() const {
    SDL_DisplayMode mode;
    return SDL_GetCurrentDisplayMode(SDL_GetWindowDisplayIndex(window), &mode) == 0 ? mode.refresh_rate : 0;
}

void Window::setIcon(const Picture& picture) {
    std::vector<uint32_t> colors(picture.pixels.size());
    std::transform(picture.pixels.begin(), picture.pixels.end(), colors.begin(), Picture::colorOf);
    // The surface only borrows `colors`, which therefore has to outlive it. A row takes 4 bytes a
    // pixel: 128 for a width of 32. SDL_SetWindowIcon makes its own copy, so both can go
    // afterwards.
    SDL_Surface* icon = SDL_CreateRGBSurfaceWithFormatFrom(colors.data(), picture.width, picture.height, 32,
                                                           picture.width * 4, SDL_PIXELFORMAT_ARGB8888);
    SDL_SetWindowIcon(window, icon);
    SDL_FreeSurface(icon);
}

void Window::setTitle(const std::string& title) { SDL_SetWindowTitle(window, title.c_str()); }

std::string Window::title() const { return SDL_GetWindowTitle(window); }

std::pair<int, int> Window::place() const {
    std::pair<int, int> corner;
    SDL_GetWindowPosition(window, &corner.first, &corner.second);
    return corner;
}

void Window::move(int x, int y) { SDL_SetWindowPosition(window, x, y); }

void Window::resize(int width, int height) { SDL_SetWindowSize(window, width, height); }

// The flag for desktop fullscreen contains this bit, so the test holds for both kinds of
// fullscreen.
bool Window::fullscreen() const { return SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN; }

void Window::setFullscreen(bool fullscreen) {
    SDL_SetWindowFullscreen(window, fullscreen ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
}

// Waits for the first event only, then delivers whatever else is queued without waiting. The time
// is cut to whole milliseconds: 0.0165 s waits 16, and less than 0.001 s just polls.
void Window::deliverEvents(double seconds, const Listener& listener) {
    SDL_Event event;
    const int milliseconds = int(seconds * 1000);
    bool arrived = milliseconds > 0 ? SDL_WaitEventTimeout(&event, milliseconds) : SDL_PollEvent(&event);
    for (; arrived; arrived = SDL_PollEvent(&event)) listener(event);
}

void Window::swap() {
    SDL_GL_SwapWindow(window);
    // Nobody waits for a picture that isn't shown: frames would pile up in the driver's memory, and none could be
    // timed.
    if (offscreen) glFinish();
}

} // namespace platform
