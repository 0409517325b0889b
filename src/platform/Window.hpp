#pragma once
#include "platform/Picture.hpp"
#include <SDL.h>
#include <functional>
#include <string>

namespace platform {

// The game's window with its OpenGL context. Off-screen it is a window that nobody sees: the same context, rendered in
// software, at a size that never changes by itself.
class Window {
public:
    struct Attributes {
        std::string title = {};
        int width = 1280;
        int height = 720;
        int x = SDL_WINDOWPOS_CENTERED;
        int y = SDL_WINDOWPOS_CENTERED;
        bool resizable = true;
        bool fullscreen = false;
        bool borderless = false;
        bool maximized = false;
        bool minimized = false;
        bool hidden = false;
        bool alwaysOnTop = false;
        bool vsync = false;
        bool offscreen = false;
    };

    // Throws std::runtime_error with one clear line when there is no display or no OpenGL on it.
    explicit Window(const Attributes& attributes);
    ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    // In pixels. May be 0 for a window that is minimised.
    int width() const;
    int height() const;
    int refreshRate() const; // of the display it is on, 0 when unknown

    void setIcon(const Picture& picture);
    void setTitle(const std::string& title);
    std::string title() const;
    std::pair<int, int> place() const; // of its corner on the desktop
    void move(int x, int y);
    void resize(int width, int height);
    bool fullscreen() const;
    void setFullscreen(bool fullscreen);

    // The one place where events come from: waits up to that many seconds for the first one, then hands over everything
    // that has arrived. 0 only looks.
    using Listener = std::function<void(const SDL_Event&)>;
    void deliverEvents(double seconds, const Listener& listener);

    // Shows what has been drawn. Gpu::present calls it.
    void swap();

private:
    void open(const Attributes& attributes);
    void close();

    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    bool offscreen;
};

} // namespace platform
