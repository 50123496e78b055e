/*
 * Plays a script against a running game by feeding it mouse and key input and comparing what it
 * shows with what the script expects. Each line is split into words and looked up in a table, and
 * the handler found there returns an empty text on success or the reason for the failure. Handlers
 * reach the stage and the game through `now`, which is empty before `start` and after `quit`, so
 * the lookup refuses the commands that need it until then. The script decides how far the game
 * runs between two inputs, because the stage moves on only when a command ticks it.
 */
#include "workshop/driver.h"

#include "front/view.h"
#include "menus/screen_chapter_select.h"
#include "platform/data_file.h"
#include "platform/report.h"
#include "platform/services.h"
#include "platform/text_field.h"
#include "records/account.h"
#include "shell/messages.h"
#include "shell/rndm.h"
#include "workshop/kept_story.h"
#include "workshop/show.h"
#include "workshop/tree.h"

#include <algorithm>
#include <cctype>
#include <chrono>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <optional>
#include <random>
#include <thread>

namespace {

/// Blanks part the words; quotes hold a text together, with \" and \n inside.
std::vector<std::string> read_Command(const std::string& line) {
    // A # starts a remark only where a word could begin, so `a#b` stays one word while `a #b`
    // gives just `a`.
    std::vector<std::string> words;
    for (std::size_t i = 0; i < line.size();) {
        if (line[i] == ' ' || line[i] == '\t') {
            ++i;
        } else if (line[i] == '#') {
            break;
        } else if (line[i] == '"') {
            // The word is added before its text is read, so "" gives an empty word rather than
            // none. A quote that is not closed runs to the end of the line.
            std::string& word = words.emplace_back();
            for (++i; i < line.size() && line[i] != '"'; ++i) {
                if (line[i] == '\\' && i + 1 < line.size())
                    word += line[++i] == 'n' ? '\n' : line[i];
                else
                    word += line[i];
            }
            // Steps over the closing quote. What follows it without a blank becomes a word of its
            // own: "a"b gives a and b.
            ++i;
        } else {
            // Without a further blank the search gives npos, which the minimum turns into the end
            // of the line. A quote inside a bare word is an ordinary character here.
            const std::size_t end = std::min(line.find_first_of(" \t", i), line.size());
            words.push_back(line.substr(i, end - i));
            i = end;
        }
    }
    return words;
}

// When the word is no number, `value` keeps what it held, so a caller's default survives a failed
// reading.
template <class number>
bool read_Number(const std::string& word, number& value) {
    const std::optional<number> read = to_Exact<number>(word);
    value = read.value_or(value);
    return read.has_value();
}

std::string in_Quotes(const std::string& text) {
    return "\"" + text + "\"";
}

/// What a screen or dialog answers to: its class or the name of its background.
bool is_Called(const gameObj_Screen* what, const std::string& name) {
    // A missing screen goes by the name "none", which lets a script demand that no dialog is open:
    // `expect dialog none`.
    if (!what)
        return name == "none";
    return name == get_Class_Name(*what) ||
           (what->get_BG() && what->get_BG()->get_Art() && what->get_BG()->get_Art()->name == name);
}

std::string get_Called(const gameObj_Screen* what) {
    if (!what)
        return "none";
    const clip* shown = what->get_BG();
    return get_Class_Name(*what) + (shown && shown->get_Art() ? " (" + shown->get_Art()->name + ")" : "");
}

// Compared letter by letter, so a script must write these in capitals. Keys that are a single
// character need no entry, because run_Key makes their code from the character itself.
constexpr std::pair<const char*, int> keyNames[] = {
    {"BACKSPACE", KEY_BACKSPACE}, {"TAB", KEY_TAB},         {"ENTER", KEY_ENTER},
    {"ESCAPE", KEY_ESCAPE},       {"SPACE", KEY_SPACE},     {"END", KEY_END},
    {"HOME", KEY_HOME},           {"LEFT", KEY_LEFT},       {"UP", KEY_UP},
    {"RIGHT", KEY_RIGHT},         {"DOWN", KEY_DOWN},       {"DELETE", KEY_DELETE},
    {"SHIFT", KEY_SHIFT},         {"CONTROL", KEY_CONTROL},
};

/// The path from any clip below, those that lie on top first.
node* find_Below(const clip& outer, const std::string& path) {
    if (node* found = outer.find(path))
        return found;
    // Goes down depth first, from the last child to the first, and passes over clips that are not
    // on the present frame, so a namesake belonging to another frame is not reached through them.
    const std::vector<node*>& children = outer.get_Children();
    for (auto child = children.rbegin(); child != children.rend(); ++child) {
        const clip* const inside = (*child)->as_Clip();
        if (node* found = inside && inside->is_On_Frame() ? find_Below(*inside, path) : nullptr)
            return found;
    }
    return nullptr;
}

// One holder that is invisible, off its frame or fully transparent hides all that it holds, hence
// the walk up to the root. Being covered by something else does not count as hidden here.
bool is_Seen(const node& what) {
    for (const node* n = &what; n; n = n->get_Holder()) {
        if (!n->visible || !n->is_On_Frame() || n->alpha <= 0)
            return false;
    }
    return true;
}

} // namespace

// Only the outermost script ends the game; those it plays share the same one and may leave it in
// any state for the lines that follow. A gap that was found fails the script even when each line
// held.
bool driver::play(const std::string& script) {
    const bool held = play_Lines(script);
    now.reset();
    return held && !was_Gap_Found();
}

bool driver::play_Lines(const std::string& script) {
    std::ifstream file(script);
    if (!file) {
        std::cerr << script << ": cannot be read\n";
        return false;
    }
    // Empty lines and remarks are counted too, so that the number in a message matches the line in
    // the file.
    int number = 0, faults = 0;
    for (std::string line; std::getline(file, line);) {
        ++number;
        const words command = read_Command(line);
        if (command.empty())
            continue;
        // Handled here and not in the table, because the path is taken from the folder of the
        // script that names it. Any fault in the inner script, even a mere expectation, ends the
        // outer one as well.
        if (command[0] == "play" && command.size() == 2) {
            // It has told its faults itself.
            if (!play_Lines((std::filesystem::path(script).parent_path() / command[1]).string()))
                return false;
            continue;
        }
        const std::string fault = run(command);
        if (fault.empty())
            continue;
        // What earlier commands printed, such as a tree, comes out before the fault that follows
        // it.
        std::cout.flush();
        std::cerr << script << ":" << number << ": " << line << "\n    " << fault << "\n";
        ++faults;
        // After a step that could not be done, all that follows would fail as well.
        if (command[0] != "expect")
            break;
    }
    return faults == 0;
}

// Ties the first word of a line to its handler. An entry that says nothing else needs a game, and
// its handler may then use `now` without asking.
struct driver::command {
    const char* name;
    std::string (driver::*run)(const words& line);
    bool needsGame = true;
};

// The five mouse commands share one handler, which tells them apart by the first word. A handler
// marked false must cope with an empty `now`.
const driver::command driver::commands[] = {
    {"seed", &driver::run_Seed, false},   {"service", &driver::run_Service, false},
    {"start", &driver::run_Start, false}, {"story", &driver::run_Story},
    {"quit", &driver::run_Quit},          {"close", &driver::run_Close},
    {"ticks", &driver::run_Ticks},        {"click", &driver::run_Mouse},
    {"press", &driver::run_Mouse},        {"release", &driver::run_Mouse},
    {"move", &driver::run_Mouse},         {"drag", &driver::run_Mouse},
    {"type", &driver::run_Type},          {"key", &driver::run_Key},
    {"until", &driver::run_Until},        {"expect", &driver::expect},
    {"shot", &driver::take_Shot},         {"tree", &driver::show_Tree},
};

std::string driver::run(const words& line) {
    const auto* const asked = std::ranges::find_if(commands, [&](const command& one) { return line[0] == one.name; });
    if (asked == std::end(commands))
        return "there is no such command";
    return asked->needsGame && !now ? "the game has not been started" : (this->*asked->run)(line);
}

// The seed works at once on Rndm, and is also kept for the next `start`, which makes its own
// source of numbers from it.
std::string driver::run_Seed(const words& line) {
    if (line.size() != 2 || !read_Number(line[1], seed))
        return "needs a whole number";
    Rndm::seed(seed);
    return {};
}

std::string driver::run_Service(const words& line) {
    // Told apart by the number of words first: four with "password" set a password, two switch the
    // save service on or off.
    if (line.size() == 4 && line[1] == "password")
        return set_Password(line[2], line[3]) ? "" : "there is no such account, or no service";
    if (line.size() != 2 || (line[1] != "on" && line[1] != "off"))
        return "needs: on|off, or password E-MAIL PASSWORD";
    start_Saves(line[1] == "on");
    return {};
}

std::string driver::run_Start(const words& line) {
    // The old game goes before the services are made afresh, so that it does not live on beside
    // new ones. The random source is set after that, since it belongs to the new services.
    now.reset();
    start_Services();
    // The game takes its seed from the first number that it draws here.
    get_Services().random_For_Looks = [source = std::minstd_rand(seed), first = true, from = seed]() mutable {
        if (first) {
            first = false;
            // The half puts the result in the middle of its step, so that multiplying by 16777215
            // and rounding down gives the seed back despite small rounding errors. Seed 1 gives
            // 1.5 / 16777215, and thus 1 again.
            return (from % 16777215 + 0.5) / 16777215;
        }
        return std::uniform_real_distribution<double>(0, 1)(source);
    };
    now = std::make_unique<running>();
    // The game is declared after the stage in `running`, so it is destroyed first, while the stage
    // that refers to it still stands.
    now->myStage.root.add_Child(now->game);
    now->game.init(now->myStage, line.size() > 1 ? line[1] : "main");
    return {};
}

// Needs a profile that is already there, as its contents are replaced and not the profile itself.
// A fresh chapter selection is then opened, so that the screen is built from the story just read.
std::string driver::run_Story(const words& line) {
    if (line.size() != 2 || !account::playerProfile)
        return "needs a file, and a story in which it can go on";
    if (!take_Up_Story(*account::playerProfile, line[1]))
        return "no story was kept in " + in_Quotes(line[1]);
    change_Screen(*get_Screen(), std::make_unique<screen_Chapter_Select>(&now->game.get_Main()));
    return {};
}

// Destroys the game. Commands that need one are refused from here on until the next `start`.
std::string driver::run_Quit(const words&) {
    now.reset();
    return {};
}

std::string driver::run_Close(const words&) {
    // Closes the window but keeps `now`, so that a later `expect window closed` still has a stage
    // to ask.
    now->myStage.close();
    return {};
}

// Zero or a negative count passes the check and lets no tick go by.
std::string driver::run_Ticks(const words& line) {
    int count = 0;
    if (line.size() != 2 || !read_Number(line[1], count))
        return "needs a whole number";
    for (; count > 0; --count)
        tick();
    return {};
}

std::string driver::show_Tree(const words&) {
    print_Tree(now->myStage.root, std::cout);
    return {};
}

// All ticks of a script go through here. They follow each other as fast as the machine allows,
// except while a web request is under way.
void driver::tick() {
    now->myStage.tick();
    note_Places(now->myStage.root, now->myStage.get_Tick());
    // An answer from outside takes its time; the ticks wait for it as they do in the game.
    if (get_Services().web && get_Services().web->is_Busy())
        std::this_thread::sleep_for(std::chrono::milliseconds(1000 / stage::ticksPerSecond));
}

gameObj_Screen* driver::get_Screen() const {
    return now->game.get_Main().get_Screen();
}

// The popup of the main clip comes before that of the screen. From there the chain is followed to
// its end, so when a dialog has opened another, the inner one is meant.
gameObj_Screen* driver::get_Dialog() const {
    // The last save stands over everything else.
    gameObj_Screen* const last = now->game.get_Main().get_Popup();
    gameObj_Screen* const screen = get_Screen();
    gameObj_Screen* dialog = last ? last : screen ? screen->get_Popup() : nullptr;
    while (dialog && dialog->get_Popup())
        dialog = dialog->get_Popup();
    return dialog;
}

// While a dialog is open, only what is in it can be named, and the screen beneath is out of reach.
// A path of "." means the background, or the screen itself when it has none.
node* driver::find(const std::string& path) const {
    gameObj_Screen* at = get_Dialog() ? get_Dialog() : get_Screen();
    if (!at)
        return nullptr;
    if (path == ".")
        return at->get_BG() ? at->get_BG() : at;
    // The background is asked first, so that a name on it wins over the same name in a clip beside
    // it.
    if (at->get_BG()) {
        if (node* found = at->get_BG()->find(path))
            return found;
    }
    // Screens put further clips beside their background, such as the interface of a battle, and lists in holders
    // without a name.
    return find_Below(*at, path);
}

bool driver::find_Place(const std::string& path, bool mustReach, point& at, std::string& fault) const {
    node* what = find(path);
    if (!what) {
        fault = "there is no " + in_Quotes(path) + " on " + get_Called(get_Dialog() ? get_Dialog() : get_Screen());
        return false;
    }
    // A free place is one where the thing itself would be hit. Without one the middle of its box
    // serves, which is enough for a move, a release or the end of a drag, but not for a press.
    const rect box = what->get_Stage_Bounds();
    const std::optional<point> free = now->myStage.find_Free_Place(*what);
    at = free.value_or(box.middle());
    if (free || !mustReach)
        return true;
    fault = in_Quotes(path) + (!is_Seen(*what) ? " is hidden" : " cannot be reached at " + describe_Box(box));
    // No free place was found, so `at` is the middle of the box here, and what lies there is named
    // as the likely obstacle.
    if (const clip* above = now->myStage.root.find_Under(at))
        fault += "; there lies " + get_Path(*above);
    return false;
}

/// A player presses what he sees.
void driver::wait_For_Light() {
    // The ticks spent here belong to the game, so a click or key given during a change of screen
    // moves it on before anything is pressed.
    while (now->game.get_Main().is_Dark())
        tick();
}

std::string driver::run_Mouse(const words& line) {
    wait_For_Light();
    stage& on = now->myStage;
    std::string fault;
    // Two numbers count as a place only when they end the line. In `click 100 200` they are the
    // place to click; in `drag card 100 200` the start is the thing called card and the numbers
    // are the target. Numbers are taken as they stand, without asking what lies there.
    const auto read_Place = [&](std::size_t first, bool mustReach, point& at) {
        if (line.size() == first + 2 && read_Number(line[first], at.x) && read_Number(line[first + 1], at.y))
            return true;
        if (line.size() <= first) {
            fault = "needs a place";
            return false;
        }
        return find_Place(line[first], mustReach, at, fault);
    };
    const std::string& what = line[0];
    point at;
    if (!read_Place(1, what == "click" || what == "press" || what == "drag", at))
        return fault;
    // The pointer arrives before the button goes down, as with a real mouse. A `press`, some
    // `move` lines and a `release` thus make a drag by hand.
    on.mouse_Move(at);
    if (what == "click" || what == "press" || what == "drag")
        on.mouse_Down(at);
    if (what == "drag") {
        point to;
        if (!read_Place(2, false, to))
            return fault;
        // The way is split into equal parts with a tick before each, so that the game sees the
        // pointer travel. From x 100 to x 180 it stops at 110, 120 and so on to 180. `at` must
        // keep the start until the loop is over.
        constexpr int steps = 8;
        for (int i = 1; i <= steps; ++i) {
            tick();
            on.mouse_Move({at.x + (to.x - at.x) * i / steps, at.y + (to.y - at.y) * i / steps});
        }
        // The map may have moved meanwhile.
        if (!read_Place(2, false, at))
            return fault;
        // From here `at` is the target as it lies now, and the button is let go there.
        on.mouse_Move(at);
    }
    if (what == "click" || what == "release" || what == "drag")
        on.mouse_Up(at);
    return {};
}

std::string driver::run_Key(const words& line) {
    if (line.size() != 2)
        return "needs the name of a key";
    key_event key;
    std::string name = line[1];
    // Each round notes one leading SHIFT or CONTROL and cuts it off: CONTROL+SHIFT+A leaves A with
    // both set. A plus in first place is the key itself, so CONTROL++ leaves + and the loop ends.
    for (auto plus = name.find('+'); plus != std::string::npos && plus > 0; plus = name.find('+')) {
        key.shift = key.shift || name.starts_with("SHIFT");
        key.control = key.control || name.starts_with("CONTROL");
        name.erase(0, plus + 1);
    }
    // Names come before single characters. A letter gets the code of its capital, so `key a` and
    // `key A` press the same key, and neither sets shift.
    const auto known = std::ranges::find(keyNames, name, [](const auto& entry) { return std::string(entry.first); });
    if (known != std::end(keyNames))
        key.code = known->second;
    else if (name.size() == 1)
        key.code = std::toupper(static_cast<unsigned char>(name[0]));
    else
        return "there is no key " + in_Quotes(name);
    // Waits only once the key is known, so that a wrong name fails before a tick has passed.
    wait_For_Light();
    now->myStage.key_Down(key);
    now->myStage.key_Up(key);
    return {};
}

std::string driver::run_Type(const words& line) {
    // With a text alone, it goes to whatever field has the focus. With a field named as well, that
    // field is clicked, its contents are selected and the text replaces them.
    if (line.size() == 2) {
        now->myStage.type(line[1]);
        return now->myStage.get_Focus() ? "" : "no input field has the focus";
    }
    if (line.size() != 3)
        return "needs an input field and a text";
    // The cast gives null both for a path that leads nowhere and for something that is no text, so
    // one message covers them.
    const auto* field = dynamic_cast<text_field*>(find(line[1]));
    if (!field || !field->isInput)
        return "there is no input field " + in_Quotes(line[1]);
    if (const std::string fault = run_Mouse({"click", line[1]}); !fault.empty())
        return fault;
    // What the field holds is typed over.
    run_Key({"key", "CONTROL+A"});
    now->myStage.type(line[2]);
    // The field may not take all that is typed, so what it holds in the end decides.
    return field->text == line[2] ? "" : "the field now holds " + in_Quotes(field->text);
}

std::string driver::run_Until(const words& line) {
    words hoped = line;
    int most = 0;
    std::string key;
    // A last word that is no number is a key to press while waiting. `until text title Hello 100
    // ENTER` gives the key ENTER, 100 ticks, and `until text title Hello` for expect, which does
    // not look at the first word.
    if (hoped.size() > 4 && !read_Number(hoped.back(), most)) {
        key = hoped.back();
        hoped.pop_back();
    }
    if (hoped.size() < 4 || !read_Number(hoped.back(), most))
        return "needs what to wait for, and for how many ticks";
    hoped.pop_back();
    // Tried once before any tick, so that waiting for what is already true costs no time.
    std::string fault = expect(hoped);
    for (int i = 1; i <= most && !fault.empty(); ++i) {
        tick();
        // The key is pressed again every 15 ticks while the hope is unmet: with a limit of 40,
        // after ticks 15 and 30. Pressing it may wait for the light, so more ticks can pass than
        // are counted here.
        constexpr int patience = 15;
        if (!key.empty() && i % patience == 0) {
            if (std::string unknown = run_Key({"key", key}); !unknown.empty())
                return unknown;
        }
        fault = expect(hoped);
    }
    return fault.empty() ? fault : "after " + std::to_string(most) + " ticks " + fault;
}

std::string driver::expect(const words& line) {
    if (line.size() < 3)
        return "needs more words";
    const std::string& what = line[1];
    if (what == "screen" || what == "dialog") {
        const gameObj_Screen* shown = what == "screen" ? get_Screen() : get_Dialog();
        return is_Called(shown, line[2]) ? "" : "there is " + get_Called(shown);
    }
    // Screen, dialog and window are dealt with before the search below, because their third word
    // names no clip.
    if (what == "window") {
        const std::string state = now->myStage.is_Open() ? "open" : "closed";
        return line[2] == state ? "" : "it is " + state;
    }
    // What cannot be found is a fault even for `hidden`, which asks for a thing that exists and is
    // not seen.
    const node* found = find(line[2]);
    if (!found)
        return "there is no " + in_Quotes(line[2]) + " on " + get_Called(get_Dialog() ? get_Dialog() : get_Screen());
    if (what == "visible" || what == "hidden")
        return is_Seen(*found) == (what == "visible") ? ""
                                                      : "it is " + std::string(is_Seen(*found) ? "visible" : "hidden");
    if (line.size() != 4)
        return "needs more words";
    if (what == "text") {
        const auto* text = dynamic_cast<const text_field*>(found);
        if (!text)
            return in_Quotes(line[2]) + " is no text";
        return text->text == line[3] ? "" : "it says " + in_Quotes(text->text);
    }
    // The frame may be given by its number or by its label.
    if (what == "frame") {
        const clip* const shown = found->as_Clip();
        if (!shown)
            return in_Quotes(line[2]) + " is no clip";
        const std::string frame = std::to_string(shown->get_Frame());
        return line[3] == frame || line[3] == shown->get_Label() ? "" : "it is on " + frame + " " + shown->get_Label();
    }
    return "there is no such expectation";
}

// The scale is read only when a third word is there, and otherwise stays 1. It must be above 0 and
// at most 8.
std::string driver::take_Shot(const words& line) {
    double scale = 1;
    if (line.size() < 2 || (line.size() > 2 && (!read_Number(line[2], scale) || scale <= 0 || scale > 8)))
        return "needs a file and perhaps a scale up to 8";
    const bool written =
        write_Shot(now->myStage.root, {0, 0, 1.0 * stage::width, 1.0 * stage::height}, scale, line[1], 0);
    return written ? "" : "the picture could not be written";
}
