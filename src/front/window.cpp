#include "front/window.h"

#include "front/complaint.h"
#include "front/sdl_ptr.h"
#include "front/view.h"
#include "platform/library.h"
#include "platform/services.h"
#include "platform/text_field.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <thread>
#include <utility>
#include <vector>

#include <sys/syscall.h>
#include <sys/types.h>
#include <unistd.h>

/// The library gives everybody on this machine the picture of a window that no card draws. It calls this function in
/// place of the system's own, and the picture stays with the player.
extern "C" int shmget(key_t key, std::size_t size, int rights) {
    return static_cast<int>(syscall(SYS_shmget, key, size, rights & ~077));
}

namespace {

int get_Key_Code(const SDL_Keysym& key) {
    switch (key.sym) {
    case SDLK_BACKSPACE:
        return KEY_BACKSPACE;
    case SDLK_TAB:
        return KEY_TAB;
    case SDLK_RETURN:
    case SDLK_KP_ENTER:
        return KEY_ENTER;
    case SDLK_LSHIFT:
    case SDLK_RSHIFT:
        return KEY_SHIFT;
    case SDLK_LCTRL:
    case SDLK_RCTRL:
        return KEY_CONTROL;
    case SDLK_ESCAPE:
        return KEY_ESCAPE;
    case SDLK_SPACE:
        return KEY_SPACE;
    case SDLK_END:
        return KEY_END;
    case SDLK_HOME:
        return KEY_HOME;
    case SDLK_LEFT:
        return KEY_LEFT;
    case SDLK_UP:
        return KEY_UP;
    case SDLK_RIGHT:
        return KEY_RIGHT;
    case SDLK_DOWN:
        return KEY_DOWN;
    case SDLK_DELETE:
        return KEY_DELETE;
    default:
        break;
    }
    if (key.sym >= SDLK_KP_1 && key.sym <= SDLK_KP_9)
        return '1' + key.sym - SDLK_KP_1;
    if (key.sym == SDLK_KP_0)
        return '0';
    if (key.sym >= '0' && key.sym <= '9')
        return key.sym;
    if (key.sym >= 'a' && key.sym <= 'z')
        return key.sym - 'a' + 'A';
    // On a keyboard with other letters, the places of these count.
    const bool hasOtherLetter = key.sym > 127 && (key.sym & SDLK_SCANCODE_MASK) == 0;
    if (hasOtherLetter && key.scancode >= SDL_SCANCODE_A && key.scancode <= SDL_SCANCODE_Z)
        return 'A' + key.scancode - SDL_SCANCODE_A;
    // Signs are typed and mean nothing else: their characters are the codes of other keys.
    return 0;
}

/// True when the "graphics card" is only a program: SDL's own copies are then several times as fast.
bool is_Card_Emulated(SDL_Renderer* renderer) {
    SDL_RendererInfo info{};
    if (SDL_GetRendererInfo(renderer, &info) != 0 || !std::string_view(info.name).starts_with("opengl"))
        return false;
    using get_string = const char* (*)(unsigned);
    constexpr unsigned rendererName = 0x1F01;
    const auto ask = reinterpret_cast<get_string>(SDL_GL_GetProcAddress("glGetString"));
    const char* name = ask ? ask(rendererName) : nullptr;
    const std::string_view card = name ? name : "";
    return card.find("llvmpipe") != card.npos || card.find("softpipe") != card.npos;
}

void show_Icon(SDL_Window* window) {
    const std::shared_ptr<const clip_art> art = library::get().find("icon");
    if (!art || art->items.empty() || !art->items.front().drawn)
        return;
    raster drawn = rasteriser().draw(*art->items.front().drawn, {});
    divide_By_Alpha(drawn);
    const sdl_ptr<SDL_Surface> icon(SDL_CreateRGBSurfaceWithFormatFrom(drawn.pixels.data(), drawn.width, drawn.height,
                                                                       32, drawn.width * 4, SDL_PIXELFORMAT_ARGB8888));
    if (icon)
        SDL_SetWindowIcon(window, icon.get());
}

/// In half steps, so that the window fills most of the display without hiding it.
double find_Window_Scale() {
    SDL_Rect room{};
    if (SDL_GetDisplayUsableBounds(0, &room) != 0)
        return 1;
    const double most = std::min(0.8 * room.w / stage::width, 0.8 * room.h / stage::height);
    return std::clamp(std::floor(most * 2) / 2, 0.5, 4.0);
}

bool is_Shown_By(const char* driver) {
    const char* const now = SDL_GetCurrentVideoDriver();
    return now && std::string_view(now) == driver;
}

/// An X server refuses whoever asks for its card with a broken driver, and the library between would then end the
/// program, which can do without a card.
void survive_Refusals() {
    using handler = int (*)(void* display, void* refusal);
    void* const between = SDL_LoadObject("libX11.so.6");
    const auto set = reinterpret_cast<handler (*)(handler)>(SDL_LoadFunction(between, "XSetErrorHandler"));
    if (set)
        set([](void*, void*) { return 0; });
}

bool is_Asking() {
    return get_Services().web && get_Services().web->is_Busy();
}

/// Lets the game go on without a window, but not for long.
void finish(stage& game, const std::function<bool()>& is_Busy) {
    constexpr int patience = 3 * stage::ticksPerSecond;
    for (int left = patience; left > 0 && is_Busy(); --left) {
        game.tick();
        std::this_thread::sleep_for(std::chrono::milliseconds(1000 / stage::ticksPerSecond));
    }
}

/// The game while it has a window.
stage* played = nullptr;

/// An X server can end before the game, as when its player logs out, and the library between then ends the program.
/// What has been played is saved first, and not at the exit: much of what a tick needs has gone by then.
void outlive_Server() {
    using handler = int (*)(void* display);
    void* const between = SDL_LoadObject("libX11.so.6");
    const auto set = reinterpret_cast<handler (*)(handler)>(SDL_LoadFunction(between, "XSetIOErrorHandler"));
    if (set)
        set([](void*) {
            if (stage* const game = std::exchange(played, nullptr)) {
                game->close();
                finish(*game, [game] { return game->is_Open() || is_Asking(); });
            }
            return 0;
        });
}

class game_window {
public:
    explicit game_window(stage& game) : shown(game) {}
    ~game_window() { played = nullptr; }

    /// What went wrong, or nothing.
    std::string open();
    void run(bool once);
    /// Hides the window, and gives what has been sent to the services a moment to arrive.
    void close();

private:
    std::string make_Window();
    std::string make_Renderer();
    void fit();
    void handle(const SDL_Event& event);
    point to_Stage(int x, int y) const;
    void show_Pointer();
    void listen_For_Text();
    void draw(double part);
    bool is_Seen() const {
        return (SDL_GetWindowFlags(window.get()) & (SDL_WINDOW_MINIMIZED | SDL_WINDOW_HIDDEN)) == 0;
    }
    bool is_Resting() const;

    stage& shown;
    sdl_ptr<SDL_Window> window;
    sdl_ptr<SDL_Renderer> renderer;
    sdl_ptr<SDL_Cursor> cursors[3];
    std::optional<stage_view> view;
    pointer_shape pointer = pointer_shape::arrow;
    /// Where the picture lies in the window, in pixels, with its proportions kept.
    SDL_Rect place{};
    /// What the window has shown may be gone.
    bool isStale = true;
    /// Pixels for each of the window's own units: more than one on fine displays.
    double density = 1;
    /// The last save goes on without a window.
    bool isLeaving = false;
};

std::string game_window::open() {
    std::string fault = make_Window();
    if (!fault.empty() && is_Shown_By("wayland")) {
        // It takes no picture without a driver for OpenGL. The X server that most such desktops have beside it does.
        window.reset();
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "x11", SDL_HINT_OVERRIDE);
        if (make_Window().empty())
            fault.clear();
    }
    if (!fault.empty())
        return fault;
    // The window may have been made anew for its renderer.
    SDL_SetWindowMinimumSize(window.get(), stage::width / 2, stage::height / 2);
    const SDL_SystemCursor kinds[] = {SDL_SYSTEM_CURSOR_ARROW, SDL_SYSTEM_CURSOR_HAND, SDL_SYSTEM_CURSOR_IBEAM};
    for (int i = 0; i < 3; ++i)
        cursors[i].reset(SDL_CreateSystemCursor(kinds[i]));
    // Whoever closes the terminal behind the game closes the window: what has been played is saved first.
    std::signal(SIGHUP, [](int) { std::raise(SIGTERM); });
    played = &shown;
    if (is_Shown_By("x11"))
        outlive_Server();
    view.emplace(renderer.get());
    shown.find_Letter = [this](const text_field& field, point at) { return view->get_Texts().find_Letter(field, at); };
    SDL_StopTextInput();
    fit();
    return {};
}

std::string game_window::make_Window() {
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
        return std::string("No window can be opened: ") + SDL_GetError();
    // Where there is no display, the library falls back to one that nobody sees.
    if (!std::getenv("SDL_VIDEODRIVER") && (is_Shown_By("offscreen") || is_Shown_By("dummy")))
        return "There is no display to open a window on.";
    const double scale = find_Window_Scale();
    window.reset(SDL_CreateWindow("Kova3", SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                  static_cast<int>(stage::width * scale), static_cast<int>(stage::height * scale),
                                  SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI));
    if (!window)
        return std::string("No window can be opened: ") + SDL_GetError();
    show_Icon(window.get());
    return make_Renderer();
}

std::string game_window::make_Renderer() {
    SDL_SetHint(SDL_HINT_RENDER_SCALE_QUALITY, "linear");
    SDL_SetHint(SDL_HINT_RENDER_BATCHING, "1");
    if (is_Shown_By("x11")) {
        survive_Refusals();
        // Elsewhere, what the program has drawn reaches the window through the emulated card only.
        SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
    }
    constexpr Uint32 card = SDL_RENDERER_ACCELERATED | SDL_RENDERER_PRESENTVSYNC;
    renderer.reset(SDL_CreateRenderer(window.get(), -1, card));
    if (renderer && !is_Card_Emulated(renderer.get()))
        return {};
    renderer.reset();
    renderer.reset(SDL_CreateRenderer(window.get(), -1, SDL_RENDERER_SOFTWARE));
    if (!renderer)
        renderer.reset(SDL_CreateRenderer(window.get(), -1, card));
    return renderer ? "" : std::string("Nothing can be drawn into the window: ") + SDL_GetError();
}

void game_window::fit() {
    int width = 0, height = 0, units = 0;
    SDL_GetRendererOutputSize(renderer.get(), &width, &height);
    SDL_GetWindowSize(window.get(), &units, nullptr);
    density = units > 0 ? 1.0 * width / units : 1;
    const double scale = std::min(1.0 * width / stage::width, 1.0 * height / stage::height);
    place.w = std::max(1, static_cast<int>(std::lround(stage::width * scale)));
    place.h = std::max(1, static_cast<int>(std::lround(stage::height * scale)));
    place.x = (width - place.w) / 2;
    place.y = (height - place.h) / 2;
}

point game_window::to_Stage(int x, int y) const {
    return {(x * density - place.x) * stage::width / place.w, (y * density - place.y) * stage::height / place.h};
}

void game_window::handle(const SDL_Event& event) {
    switch (event.type) {
    case SDL_QUIT:
        isLeaving = true;
        shown.close();
        break;
    case SDL_WINDOWEVENT:
        isStale = true;
        fit();
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST)
            shown.let_Go();
        break;
    case SDL_MOUSEMOTION:
        shown.mouse_Move(to_Stage(event.motion.x, event.motion.y));
        break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        if (event.button.button != SDL_BUTTON_LEFT)
            break;
        // The pointer may leave the window while something is dragged.
        SDL_CaptureMouse(event.type == SDL_MOUSEBUTTONDOWN ? SDL_TRUE : SDL_FALSE);
        if (event.type == SDL_MOUSEBUTTONDOWN)
            shown.mouse_Down(to_Stage(event.button.x, event.button.y));
        else
            shown.mouse_Up(to_Stage(event.button.x, event.button.y));
        break;
    case SDL_TEXTINPUT:
        shown.type(event.text.text);
        break;
    case SDL_KEYDOWN:
    case SDL_KEYUP: {
        const SDL_Keysym& key = event.key.keysym;
        const bool isAlt = (key.mod & KMOD_ALT) != 0;
        if (key.sym == SDLK_F11 || (key.sym == SDLK_RETURN && isAlt)) {
            const bool isFull = (SDL_GetWindowFlags(window.get()) & SDL_WINDOW_FULLSCREEN) != 0;
            if (event.type == SDL_KEYDOWN && event.key.repeat == 0)
                SDL_SetWindowFullscreen(window.get(), isFull ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
            break;
        }
        const key_event told{get_Key_Code(key), (key.mod & KMOD_SHIFT) != 0, (key.mod & KMOD_CTRL) != 0};
        const bool isPress = told.code == KEY_ENTER || told.code == KEY_SPACE || told.code == KEY_ESCAPE;
        if (event.type == SDL_KEYDOWN && event.key.repeat != 0 && isPress)
            break;
        if (event.type == SDL_KEYDOWN)
            shown.key_Down(told);
        else
            shown.key_Up(told);
        break;
    }
    default:
        break;
    }
}

void game_window::show_Pointer() {
    if (shown.get_Pointer() == pointer)
        return;
    pointer = shown.get_Pointer();
    SDL_SetCursor(cursors[static_cast<int>(pointer)].get());
}

/// Only while there is a field to type in: for players who write with an input method, the keys of the game would else
/// go there.
void game_window::listen_For_Text() {
    const text_field* field = shown.get_Focus();
    if (!field && SDL_IsTextInputActive())
        SDL_StopTextInput();
    if (!field || SDL_IsTextInputActive())
        return;
    const rect box = field->get_Stage_Bounds();
    const double scale = 1.0 * place.w / stage::width / density;
    const SDL_Rect beside{static_cast<int>(place.x / density + box.x * scale),
                          static_cast<int>(place.y / density + box.y * scale), static_cast<int>(box.width * scale),
                          static_cast<int>(box.height * scale)};
    SDL_SetTextInputRect(&beside);
    SDL_StartTextInput();
}

void game_window::draw(double part) {
    if (isStale)
        view->forget_Picture();
    SDL_RenderSetViewport(renderer.get(), &place);
    const double scale = 1.0 * place.w / stage::width;
    std::vector<SDL_Rect> changed = view->draw(shown.root, {scale, 0, 0, scale, 0, 0}, shown.get_Tick(), part);
    if (changed.empty())
        return;
    if (isStale || has_Card(renderer.get())) {
        SDL_RenderPresent(renderer.get());
    } else {
        // The library would hand over the whole window, also where nothing has changed.
        SDL_RenderFlush(renderer.get());
        for (SDL_Rect& one : changed) {
            one.x += place.x;
            one.y += place.y;
        }
        SDL_UpdateWindowSurfaceRects(window.get(), changed.data(), static_cast<int>(changed.size()));
    }
    isStale = false;
}

/// Nobody plays in a window that cannot be seen; but what has been asked of the services goes on, and so does the end.
bool game_window::is_Resting() const {
    return !is_Seen() && !isLeaving && !is_Asking();
}

void game_window::run(bool once) {
    SDL_RendererInfo info{};
    SDL_GetRendererInfo(renderer.get(), &info);
    constexpr Uint32 card = SDL_RENDERER_ACCELERATED | SDL_RENDERER_PRESENTVSYNC;
    const bool waits = (info.flags & card) == card;
    const double length = 1.0 / stage::ticksPerSecond;
    const auto frequency = static_cast<double>(SDL_GetPerformanceFrequency());
    Uint64 last = SDL_GetPerformanceCounter();
    double due = length;
    while (shown.is_Open()) {
        for (SDL_Event event; SDL_PollEvent(&event);)
            handle(event);
        const Uint64 now = SDL_GetPerformanceCounter();
        due += static_cast<double>(now - last) / frequency;
        last = now;
        // After a hitch the game goes on where it was instead of hurrying after the clock.
        due = is_Resting() ? 0 : std::min(due, 3 * length);
        while (due >= length) {
            due -= length;
            shown.tick();
            note_Places(shown.root, shown.get_Tick());
        }
        show_Pointer();
        listen_For_Text();
        if (is_Seen())
            draw(due / length);
        if (once) {
            const auto time = std::chrono::steady_clock::now().time_since_epoch();
            std::printf("%.6f\n", std::chrono::duration<double>(time).count());
            return;
        }
        // Some drivers promise to wait for the display and don't.
        const double used = static_cast<double>(SDL_GetPerformanceCounter() - now) / frequency;
        if (!waits || used < 0.003)
            SDL_Delay(static_cast<Uint32>(std::max(1.0, (1.0 / 60 - used) * 1000)));
    }
}

void game_window::close() {
    SDL_HideWindow(window.get());
    finish(shown, is_Asking);
}

} // namespace

int run_Window(stage& shown, bool once) {
    game_window window(shown);
    if (const std::string fault = window.open(); !fault.empty()) {
        complain(fault);
        return 1;
    }
    window.run(once);
    window.close();
    return 0;
}
