/*
 * Describes the display list as text, for reading and for finding things by name. print_Tree walks
 * down from the root and indents by depth, while get_Path climbs from a node up through its
 * holders. Both fall back on the name of the art or the class where a node has no name of its own,
 * and describe_Box writes places as whole numbers.
 */
#include "workshop/tree.h"

#include "platform/text_field.h"

#include <cmath>
#include <cstdlib>
#include <memory>
#include <typeinfo>

#include <cxxabi.h>

namespace {

void print(const node& what, std::ostream& out, int depth) {
    const clip* const inside = what.as_Clip();
    const auto* text = dynamic_cast<const text_field*>(&what);
    // Drawn shapes have no names and cannot be asked for.
    if (!inside && !text)
        return;
    out << std::string(static_cast<std::size_t>(depth) * 2, ' ') << (what.name.empty() ? "-" : what.name);
    if (text) {
        out << " text" << (text->isInput ? " input" : "") << " \"" << (text->isPassword ? "***" : text->text) << "\"";
    } else {
        // Here `inside` cannot be null: what is neither clip nor text has returned above. The
        // class is only worth a word when it is not the plain one.
        if (const std::string kind = get_Class_Name(what); kind != "clip")
            out << " " << kind;
        if (inside->get_Art() && !inside->get_Art()->name.empty())
            out << " [" << inside->get_Art()->name << "]";
        if (inside->get_Total_Frames() > 1)
            out << " frame " << inside->get_Frame() << "/" << inside->get_Total_Frames() << " " << inside->get_Label();
        if (inside->isButton)
            out << " button";
        if (!inside->takesMouse)
            out << " lets-mouse-through";
    }
    out << " at " << describe_Box(what.get_Stage_Bounds());
    if (!what.visible || what.alpha <= 0)
        out << " hidden";
    out << "\n";
    if (!inside)
        return;
    for (const node* child : inside->get_Children()) {
        if (child->is_On_Frame())
            print(*child, out, depth + 1);
    }
}

} // namespace

void print_Tree(const clip& root, std::ostream& out) {
    // The root itself gets no line; its children start at depth 0.
    for (const node* child : root.get_Children())
        print(*child, out, 0);
    out.flush();
}

std::string get_Class_Name(const node& what) {
    int status = 0;
    // The demangled name comes from malloc, so it must go back through free and not delete.
    const std::unique_ptr<char, void (*)(void*)> name(
        abi::__cxa_demangle(typeid(what).name(), nullptr, nullptr, &status), std::free);
    std::string plain = status == 0 ? name.get() : typeid(what).name();
    if (const auto inside = plain.rfind("::"); inside != std::string::npos)
        plain.erase(0, inside + 2);
    return plain;
}

std::string get_Path(const node& what) {
    std::string path;
    // Climbing meets the innermost first, so parts go in front. Holders with neither name nor art
    // leave no gap: "menu", a nameless one and "ok" give "menu/ok".
    for (const node* n = &what; n; n = n->get_Holder()) {
        const clip* const shown = n->as_Clip();
        const std::string part = !n->name.empty() ? n->name : shown && shown->get_Art() ? shown->get_Art()->name : "";
        if (!part.empty())
            path = path.empty() ? part : part + "/" + path;
    }
    return path.empty() ? get_Class_Name(what) : path;
}

std::string describe_Box(const rect& box) {
    // Rounds to the nearest whole number, halves away from zero: 10.4, 20.5, 30 and 40 read "10,21
    // 30x40".
    const auto whole = [](double value) { return std::to_string(std::lround(value)); };
    return whole(box.x) + "," + whole(box.y) + " " + whole(box.width) + "x" + whole(box.height);
}
