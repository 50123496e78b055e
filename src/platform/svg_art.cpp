/*
 * Turns an SVG drawing with data- marks into clip art: a tree of clips, pictures, texts and hit
 * areas. The text is parsed, the page measured and the tree walked from the outermost element,
 * where each named group becomes a clip of its own. Marks are taken off the elements as they are
 * understood, so what is left over can be reported. Drawn pieces are moved into numbered groups of
 * the same document, which is saved as text at the very end and shared by all pictures. Faults are
 * gathered in a list and reading goes on.
 */
#include "platform/svg_art.h"

#include "platform/clip.h"
#include "platform/data_file.h"
#include "platform/events.h"
#include "platform/library.h"
#include "platform/svg_measure.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>
#include <set>
#include <sstream>

namespace {

using spans = std::vector<std::pair<int, int>>;

/// When a piece is there, gathered from the unnamed groups round it.
struct conditions {
    // First and last frame of each span, both included. An empty list means every frame as long as
    // onSomeFrames is false, and no frame once it is true.
    spans frames;
    bool onSomeFrames = false;
    // A sum of pointer_look values; each group further in can only take some away.
    std::uint8_t looks = 7;
    bool hidden = false;

    bool operator==(const conditions&) const = default;
};

// Cuts every span of one list with every span of the other: 1-10 with 5-8 and 9-20 gives 5-8 and
// 9-10. Spans that do not meet leave nothing.
spans common(const spans& a, const spans& b) {
    spans both;
    for (const auto& [firstA, lastA] : a) {
        for (const auto& [firstB, lastB] : b) {
            if (std::max(firstA, firstB) <= std::min(lastA, lastB))
                both.emplace_back(std::max(firstA, firstB), std::min(lastA, lastB));
        }
    }
    return both;
}

// Looks through the element and everything below it. A name counts as a mark too, as it is written
// in data-name.
bool is_Marked(pugi::xml_node element) {
    for (const pugi::xml_attribute a : element.attributes()) {
        if (std::string_view(a.name()).starts_with("data-"))
            return true;
    }
    return std::ranges::any_of(element.children(), is_Marked);
}

/// The place as a pose, or none when it is skewed.
std::optional<art_key> read_Pose(const matrix& m) {
    art_key key;
    key.x = m.tx;
    key.y = m.ty;
    // An unturned place keeps its two scales as they are. The way below would read a picture
    // mirrored from left to right, with scales -1 and 1, as a half turn with scales 1 and -1.
    if (m.b == 0 && m.c == 0) {
        key.scaleX = m.a;
        key.scaleY = m.d;
        return key;
    }
    key.scaleX = std::hypot(m.a, m.b);
    // The two axes must stand at right angles: their dot product may be at most a thousandth of
    // the product of their lengths. A scaleX of 0 is refused as well, since the next step divides
    // by it.
    if (key.scaleX == 0 || std::abs(m.a * m.c + m.b * m.d) > 0.001 * key.scaleX * std::hypot(m.c, m.d))
        return {};
    // The determinant carries the sign, so a mirrored place gets a negative scaleY. For a = 0, b =
    // 2, c = -2, d = 0 the scales are 2 and 2 and the rotation is 90.
    key.scaleY = (m.a * m.d - m.b * m.c) / key.scaleX;
    key.rotation = std::atan2(m.b, m.a) * 180 / std::numbers::pi;
    return key;
}

// Reads one document once and changes it on the way. The document and the list of faults are held
// by reference, so both must outlive the reader.
class svg_reader {
public:
    svg_reader(const std::string& drawingName, pugi::xml_document& read, std::vector<std::string>& list)
        : name(drawingName), document(read), faults(list), styles(read), measure(read, styles),
          drawn(std::make_shared<svg_drawing>()) {
        drawn->name = name;
    }

    std::shared_ptr<const clip_art> read() {
        pugi::xml_node root = document.document_element();
        // The front draws all layers in the same coordinates, whatever part of them a viewer shows.
        for (const char* own : {"viewBox", "width", "height", "x", "y", "overflow", "preserveAspectRatio"})
            root.remove_attribute(own);
        root.append_attribute("overflow") = "visible";
        // The front mixes half-transparent groups on surfaces of the size of this page.
        std::vector<rect> boxes;
        // Measured while the tree is still whole, because read_Clip later takes texts and hit
        // areas out of it.
        measure.add(root, {}, {}, boxes);
        rect page;
        for (const rect& box : boxes)
            page = page.joined(box);
        constexpr double air = 16;
        // A box from 10.4 with width 20.2 gives a page from -6 with width 53. Rounding the start
        // down can cost the far edge less than one unit, which the air makes up for.
        page = {std::floor(page.x - air), std::floor(page.y - air), std::ceil(page.width + 2 * air),
                std::ceil(page.height + 2 * air)};
        std::ostringstream view;
        view << page.x << ' ' << page.y << ' ' << page.width << ' ' << page.height;
        root.append_attribute("viewBox") = std::move(view).str().c_str();
        drawn->page = page;
        fill_Softly(root, {});
        auto art = read_Clip(root, {}, name);
        std::ostringstream text;
        // Saved only now, when all layers have their ids and all marks that were understood are
        // gone.
        document.save(text, "", pugi::format_raw | pugi::format_no_declaration);
        drawn->text = std::move(text).str();
        return art;
    }

private:
    /// A half-transparent shape without a line is the same as one with a half-transparent filling, which is drawn
    /// several times as fast: no surface of its own is needed.
    void fill_Softly(pugi::xml_node element, const svg_look& outer) {
        constexpr std::string_view shapes[] = {"path", "rect", "circle", "ellipse", "polygon"};
        const svg_look look = styles.get(element, outer);
        if (look.opacity < 1 && !look.isStroked && std::ranges::find(shapes, element.name()) != std::end(shapes)) {
            pugi::xml_attribute style = element.attribute("style");
            if (!style)
                style = element.append_attribute("style");
            std::ostringstream soft;
            // Written at the end of the style, where it wins over earlier declarations and over
            // attributes of the same name. An opacity of 0.5 on a filling of 0.8 becomes a filling
            // of 0.4.
            soft << style.value() << ";opacity:1;fill-opacity:" << look.opacity * look.fillOpacity;
            style = std::move(soft).str().c_str();
        }
        for (const pugi::xml_node child : element.children()) {
            if (child.type() == pugi::node_element)
                fill_Softly(child, look);
        }
    }

    void fault(pugi::xml_node element, const std::string& what) {
        // The name given for the game comes before the id. It is read without being taken off, so
        // it is still there for later messages.
        const char* own =
            element.attribute("data-name") ? element.attribute("data-name").value() : element.attribute("id").value();
        faults.push_back(name + ".svg: <" + element.name() + (*own ? std::string(" ") + own : std::string()) +
                         ">: " + what);
    }

    /// Takes a mark off the element and returns what it said.
    std::string take(pugi::xml_node element, const char* mark) {
        // Copied before the attribute goes, since its text goes with it. A mark that is not there
        // gives an empty string.
        std::string value = element.attribute(mark).value();
        element.remove_attribute(mark);
        return value;
    }

    bool take_Yes(pugi::xml_node element, const char* mark, bool otherwise) {
        const std::string value = take(element, mark);
        if (!value.empty() && value != "yes" && value != "no")
            fault(element, std::string(mark) + " is neither yes nor no");
        // A missing or empty mark gives the default; a word that is neither yes nor no is reported
        // and then counts as no.
        return value.empty() ? otherwise : value == "yes";
    }

    rect take_Box(pugi::xml_node element, const char* mark) {
        std::istringstream value(take(element, mark));
        rect box;
        if (!(value >> box.x >> box.y >> box.width >> box.height))
            fault(element, std::string(mark) + " needs four numbers: x y width height");
        return box;
    }

    // Has to run after everything that takes marks off this element, or it would report marks that
    // are well known.
    void report_Unknown(pugi::xml_node element) {
        for (const pugi::xml_attribute a : element.attributes()) {
            if (std::string_view(a.name()).starts_with("data-") && std::string_view(a.name()) != "data-name")
                fault(element, std::string("has an unknown or misplaced mark ") + a.name());
        }
    }

    /// A frame by number or label; 0 with a fault when there is none.
    int find_Frame(const clip_art& art, pugi::xml_node element, const std::string& written) {
        const bool isNumber =
            !written.empty() && std::ranges::all_of(written, [](char c) { return c >= '0' && c <= '9'; });
        // Fewer than eight digits fit into an int. A longer row of digits is looked up as a label,
        // so stoi cannot throw.
        const int frame = isNumber && written.size() < 8 ? std::stoi(written) : art.find_Frame(written);
        if (frame < 1 || frame > art.frames) {
            fault(element, "there is no frame \"" + written + "\" in " + art.name);
            return 0;
        }
        return frame;
    }

    // The order matters: the number of frames comes first because find_Frame checks against it,
    // and the labels come before stops and loops because those may name a label.
    void read_Timeline(clip_art& art, pugi::xml_node element) {
        if (element.attribute("data-frames"))
            art.frames = static_cast<int>(read_Svg_Number(take(element, "data-frames")));
        if (art.frames < 1) {
            fault(element, "data-frames must be 1 or more");
            art.frames = 1;
        }
        std::istringstream labels(take(element, "data-labels"));
        for (std::string entry; labels >> entry;) {
            // The last colon divides, so a label may hold colons itself: "a:b:3" puts the label
            // "a:b" on frame 3.
            const auto colon = entry.rfind(':');
            if (colon == std::string::npos)
                fault(element, "data-labels needs label:frame, not \"" + entry + "\"");
            else if (const int frame = find_Frame(art, element, entry.substr(colon + 1)))
                art.labels[frame] = entry.substr(0, colon);
        }
        std::istringstream stops(take(element, "data-stops"));
        for (std::string entry; stops >> entry;) {
            if (const int frame = find_Frame(art, element, entry))
                art.actions[frame] = [](clip& c) { c.stop(); };
        }
        std::istringstream loops(take(element, "data-loops"));
        for (std::string entry; loops >> entry;) {
            const auto colon = entry.find(':');
            // "20:5" sends the clip from frame 20 to frame 5, and "20" alone sends it to frame 1.
            // As loops are read after stops, a loop replaces a stop on the same frame.
            const int from = find_Frame(art, element, entry.substr(0, colon));
            const int to = colon == std::string::npos ? 1 : find_Frame(art, element, entry.substr(colon + 1));
            if (from && to)
                art.actions[from] = [to](clip& c) { c.play_From(to); };
        }
        art.playsAtStart = take_Yes(element, "data-plays", true);
        art.isButton = take_Yes(element, "data-button", false);
        std::istringstream keys(take(element, "data-press"));
        for (std::string entry; keys >> entry;) {
            if (entry == "enter" || entry == "escape")
                art.pressedBy.push_back(entry == "enter" ? KEY_ENTER : KEY_ESCAPE);
            else
                fault(element, "data-press knows enter and escape, not \"" + entry + "\"");
        }
        art.takesMouse = take_Yes(element, "data-mouse", true);
        if (element.attribute("data-body"))
            art.bodies = {{1, take_Box(element, "data-body")}};
    }

    /// Puts together what the element says of when it is there and what the groups round it said.
    conditions take_Conditions(const clip_art& art, pugi::xml_node element, conditions when) {
        if (element.attribute("data-on")) {
            spans own;
            std::istringstream written(take(element, "data-on"));
            for (std::string entry; written >> entry;) {
                // The search starts at the second character, so a dash in front belongs to the
                // entry and does not divide it.
                const auto dash = entry.find('-', 1);
                // The whole entry is tried as a label first, so a label with a dash in it is not
                // cut in two. A label stands for the frames up to the next one: with labels on 5
                // and 12 the first means 5-11, and the last label reaches to the end of the clip.
                if (const int label = art.find_Frame(entry)) {
                    const auto next = art.labels.upper_bound(label);
                    own.emplace_back(label, next == art.labels.end() ? art.frames : next->first - 1);
                } else if (const int first = find_Frame(art, element, entry.substr(0, dash))) {
                    const int last =
                        dash == std::string::npos ? first : find_Frame(art, element, entry.substr(dash + 1));
                    own.emplace_back(first, last);
                }
            }
            // Groups narrow what lies in them: 5-20 inside a group on 1-10 is there on 5-10. When
            // nothing is left the list is empty, and only the flag tells that from having no
            // limit.
            when.frames = when.onSomeFrames ? common(when.frames, own) : own;
            when.onSomeFrames = true;
        }
        if (element.attribute("data-look")) {
            int looks = 0;
            std::istringstream written(take(element, "data-look"));
            for (std::string entry; written >> entry;) {
                const int look = entry == "up" ? 1 : entry == "hot" ? 2 : entry == "down" ? 4 : 0;
                if (!look)
                    fault(element, "data-look knows up, hot and down, not \"" + entry + "\"");
                looks |= look;
            }
            // Looks in one mark add up, but against the groups outside only the common ones stay:
            // "hot down" (6) inside "up hot" (3) leaves hot (2).
            when.looks &= static_cast<std::uint8_t>(looks);
        }
        if (element.attribute("data-hidden")) {
            // Takes the place of what the outer group said, so a part can say no within a hidden
            // group.
            when.hidden = take_Yes(element, "data-hidden", false);
            // The attribute would stay in the saved drawing and could keep the piece from being
            // painted even after the game has made it visible.
            element.remove_attribute("display");
        }
        return when;
    }

    // Makes the item with its conditions and a single key, the pose at rest. end_Run passes an
    // empty element, which has no attributes, so nothing of one element is laid on the whole run.
    art_item start_Item(const conditions& when, pugi::xml_node element, const matrix& place) {
        art_item item;
        item.frames = when.frames;
        // There on none of its frames: a span that no frame reaches.
        if (when.onSomeFrames && item.frames.empty())
            item.frames = {{0, 0}};
        item.looks = when.looks;
        item.visible = !when.hidden;
        const auto pose = read_Pose(place);
        if (!pose)
            fault(element, "is skewed; what has a name, moves or holds text can only be turned and scaled");
        // A skewed place has been reported by now; the item goes on with the default pose, so the
        // rest of the drawing can still be read.
        item.keys = {pose.value_or(art_key{})};
        if (const pugi::xml_attribute opacity = element.attribute("opacity")) {
            item.keys.front().alpha = read_Svg_Number(opacity.value(), 1);
            element.remove_attribute("opacity");
        }
        return item;
    }

    void take_Keys(const clip_art& art, pugi::xml_node element, art_item& item) {
        if (!element.attribute("data-keys"))
            return;
        // Every key starts from this pose and not from the key before it. Places and turns are
        // added to it, alpha and scales multiply it: with x at 100, "1:x=0; 10:x=50 scale=2" gives
        // 100 on frame 1, and 150 at twice the size on frame 10.
        const art_key rest = item.keys.front();
        item.keys.clear();
        std::istringstream written(take(element, "data-keys"));
        for (std::string part; std::getline(written, part, ';');) {
            const auto colon = part.find(':');
            std::istringstream settings(colon == std::string::npos ? std::string() : part.substr(colon + 1));
            std::istringstream number(part.substr(0, colon));
            std::string frame;
            // Reading through a stream drops blanks round the frame. A part without one, as after
            // a last semicolon, is passed over.
            if (!(number >> frame))
                continue;
            art_key key = rest;
            key.frame = find_Frame(art, element, frame);
            for (std::string setting; settings >> setting;) {
                const auto equals = setting.find('=');
                const std::string what = setting.substr(0, equals);
                const double value = equals == std::string::npos ? 0 : read_Svg_Number(setting.substr(equals + 1));
                if (what == "x")
                    key.x += value;
                else if (what == "y")
                    key.y += value;
                else if (what == "turn")
                    key.rotation += value;
                else if (what == "alpha")
                    key.alpha *= value;
                else if (what != "scale" && what != "scaleX" && what != "scaleY")
                    fault(element, "data-keys does not know \"" + setting + "\"");
                // Apart from the chain above, since "scale" has to change both directions.
                if (what == "scale" || what == "scaleX")
                    key.scaleX *= value;
                if (what == "scale" || what == "scaleY")
                    key.scaleY *= value;
            }
            // Frames must rise strictly. A key on the same frame as the last one kept, or before
            // it, is reported and left out.
            if (!item.keys.empty() && item.keys.back().frame >= key.frame)
                fault(element, "the frames of data-keys must rise");
            else
                item.keys.push_back(key);
        }
        // The item needs at least one key, so the pose at rest comes back when no key could be
        // used.
        if (item.keys.empty())
            item.keys = {rest};
    }

    std::shared_ptr<const clip_art> read_Clip(pugi::xml_node element, const matrix& inFile,
                                              const std::string& clipName) {
        auto art = std::make_shared<clip_art>();
        art->name = clipName;
        // Has to come before the children, whose data-on and data-keys name frames and labels of
        // this clip.
        read_Timeline(*art, element);
        report_Unknown(element);
        // Children begin with a fresh place and no conditions. Those of a named group sit on the
        // item that shows it and would count twice if they were handed down.
        read_Children(*art, element, {}, inFile, {});
        std::set<std::string> names;
        for (const art_item& item : art->items) {
            if (!item.name.empty() && !names.insert(item.name).second)
                faults.push_back(name + ".svg: " + clipName + " has two children \"" + item.name + "\"");
        }
        return art;
    }

    /// Moves the elements into a group that can be drawn by itself, and makes it a piece of the clip.
    std::shared_ptr<svg_picture> make_Picture(const std::vector<pugi::xml_node>& elements, const matrix& inFile,
                                              const matrix& inPicture) {
        auto made = std::make_shared<svg_picture>();
        // The drawing has no text yet at this point; read fills it in at the end for all pictures
        // that share it.
        made->drawn = drawn;
        made->layer = "layer-" + std::to_string(++layers);
        // The layer stays inside its groups in the drawing and keeps their transforms. The inverse
        // leads from the drawing back to the clip's own coordinates.
        made->place = inFile.inverse();
        // The elements must be neighbours under one parent, and there must be at least one.
        pugi::xml_node parent = elements.front().parent();
        for (const pugi::xml_node one : elements)
            measure.add(one, inPicture, get_Outer_Look(parent), made->hitBoxes);
        for (const rect& box : made->hitBoxes)
            made->bounds = made->bounds.joined(box);
        // Put where the first element stood and filled in order, so the layer keeps its place
        // among the other elements and inherits the same styles.
        pugi::xml_node layer = parent.insert_child_before("g", elements.front());
        layer.append_attribute("id") = made->layer.c_str();
        for (const pugi::xml_node one : elements)
            layer.append_move(one);
        return made;
    }

    /// Takes an element out of the drawing that only the pointer finds.
    std::shared_ptr<picture> take_Area(pugi::xml_node element, const matrix& inPicture) {
        auto area = std::make_shared<picture>();
        measure.add(element, inPicture, {}, area->hitBoxes);
        for (const rect& box : area->hitBoxes)
            area->bounds = area->bounds.joined(box);
        // Measured first and then removed, so the area has hit boxes but never gets into the saved
        // drawing.
        element.parent().remove_child(element);
        return area;
    }

    // Climbs to the document node, which is no element, and lays the styles over one another on
    // the way back, from the outermost inward.
    svg_look get_Outer_Look(pugi::xml_node element) {
        return element.type() == pugi::node_element ? styles.get(element, get_Outer_Look(element.parent()))
                                                    : svg_look{};
    }

    /// Reads what lies in a clip or in an unnamed group of it. `inHolder` leads from here to the clip, `inFile` from
    /// the clip to the drawing.
    void read_Children(clip_art& art, pugi::xml_node parent, const matrix& inHolder, const matrix& inFile,
                       const conditions& outer) {
        std::vector<pugi::xml_node> run;
        conditions runWhen;
        // Neighbours that are always there together become one picture.
        const auto end_Run = [&] {
            if (run.empty())
                return;
            // The item gets an empty place because the transforms of the groups round it are
            // already in inHolder, with which the hit boxes are measured.
            art_item item = start_Item(runWhen, {}, {});
            item.drawn = make_Picture(run, inFile, inHolder);
            art.items.push_back(std::move(item));
            run.clear();
        };

        // A copy, because reading moves children into layers or removes them, which would upset a
        // walk over the parent itself.
        const std::vector<pugi::xml_node> children(parent.begin(), parent.end());
        for (const pugi::xml_node child : children) {
            if (!is_Svg_Drawn(child))
                continue;
            const bool isHit = take_Yes(child, "data-hit", false);
            const std::string childName = child.attribute("data-name").value();
            const bool isOther = child.attribute("data-clip");
            // Takes its marks off before is_Marked is asked below. A shape that only says when it
            // is there can therefore still join a run.
            const conditions when = take_Conditions(art, child, outer);
            matrix own;
            if (!read_Svg_Transform(child, own))
                fault(child, "its transform cannot be read");
            const bool moves = child.attribute("data-keys");

            if (childName.empty() && !isOther && !moves && !isHit && !is_Marked(child)) {
                // Only neighbours with equal conditions share a picture: three shapes on frames
                // 1-5, 1-5 and 6-9 give two.
                if (!run.empty() && when != runWhen)
                    end_Run();
                runWhen = when;
                run.push_back(child);
                continue;
            }
            // What was gathered must become an item before this child does, or the order of the
            // items would no longer be that of the drawing.
            end_Run();
            const bool isText = std::string_view(child.name()) == "text";
            const bool isGroup = std::string_view(child.name()) == "g";
            // A group without a name is no item. Its parts join this clip, with its transform and
            // conditions handed on to them; its last run ends inside it, so no run reaches across
            // the edge of a group.
            if (childName.empty() && !isOther && !moves && !isHit && isGroup) {
                report_Unknown(child);
                read_Children(art, child, own.inside(inHolder), inFile, when);
                continue;
            }

            const matrix place = (isGroup || isText ? own : get_Svg_Place(child)).inside(inHolder);
            art_item item = start_Item(when, child, place);
            item.name = childName;
            // Needs the item from start_Item, whose only key is the pose that all others build on.
            take_Keys(art, child, item);
            const matrix childInFile = place.inside(inFile);
            if (isHit && childName.empty()) {
                report_Unknown(child);
                // The place of the shape is already in the item's pose, so it is undone here; the
                // hit boxes would have it twice otherwise.
                item.drawn = take_Area(child, get_Svg_Place(child).inverse());
            } else if (isOther) {
                item.inner = library::get().find(take(child, "data-clip"));
                if (!item.inner)
                    fault(child, "shows a clip that does not exist or that it is part of");
                report_Unknown(child);
                // The item shows the other clip in its stead, so the element must not be painted
                // with the drawing.
                child.parent().remove_child(child);
            } else if (isText && !childName.empty()) {
                item.text = read_Text(child);
                // Comes after read_Text, which takes the marks that only a text may have.
                report_Unknown(child);
                child.parent().remove_child(child);
            } else if (childName.empty()) {
                if (is_Marked(child))
                    fault(child, "moves and holds marked parts, so it needs a name");
                item.drawn = make_Picture({child}, childInFile, get_Svg_Place(child).inverse());
            } else if (isGroup) {
                // The name grows with the depth, as in "menu/panel/ok", so messages about frames
                // tell which clip is meant.
                item.inner = read_Clip(child, childInFile, art.name + "/" + childName);
            } else {
                // A single shape with a name is a clip that shows just this shape.
                auto single = std::make_shared<clip_art>();
                single->name = art.name + "/" + childName;
                read_Timeline(*single, child);
                report_Unknown(child);
                art_item only;
                only.drawn = isHit ? take_Area(child, get_Svg_Place(child).inverse())
                                   : make_Picture({child}, childInFile, get_Svg_Place(child).inverse());
                single->items.push_back(std::move(only));
                item.inner = std::move(single);
            }
            // Dropped when there is nothing to show, as when the clip named by data-clip was not
            // found.
            if (item.drawn || item.inner || item.text)
                art.items.push_back(std::move(item));
        }
        // The last run has no child after it that would end it.
        end_Run();
    }

    std::shared_ptr<const art_item::text_place> read_Text(pugi::xml_node element) {
        auto text = std::make_shared<art_item::text_place>();
        const svg_look look = get_Outer_Look(element);
        for (const pugi::xml_node part : element.children()) {
            const bool isLine = std::string_view(part.name()) == "tspan";
            std::istringstream words(isLine ? part.text().get() : part.value());
            std::string word;
            // Any row of blanks and line breaks in the file becomes one blank. A tspan begins a
            // new line once there is text before it: two of them with "Play" and "again" give
            // "Play", a line break and "again".
            for (const char* gap = isLine && !text->text.empty() ? "\n" : ""; words >> word; gap = " ")
                text->text += gap + word;
        }
        text_style& style = text->style;
        style.font = look.font + (look.weight.empty() ? "" : " " + look.weight);
        style.size = look.fontSize;
        style.colour = look.fill;
        style.align = look.align;
        style.outlineWidth = look.isStroked ? look.strokeWidth : 0;
        style.outlineColour = look.stroke;
        style.wraps = take_Yes(element, "data-wrap", false);

        const double x = read_Svg_Number(element.attribute("x").value());
        const double y = read_Svg_Number(element.attribute("y").value());
        if (element.attribute("data-box")) {
            text->box = take_Box(element, "data-box");
        } else {
            // Without data-box the box is guessed from the sample, with a fifth more width for
            // longer words. At size 20 and y 100 it begins at 81 and is 26 high. A middle text at
            // x 200 with a guessed width of 50 gets 60, from 170 to 230.
            const double width = guess_Text_Width(text->text, style.size) * 1.2;
            const double back = style.align == text_align::left ? 0 : style.align == text_align::middle ? 0.5 : 1;
            text->box = {x - back * width, y - style.size * 0.95, width, style.size * 1.3};
        }
        // A sample that stands on the first line of a high box means a text that grows downwards.
        style.centredDown = text->box.height < 2 * style.size || y > text->box.y + 1.4 * style.size;

        const std::string input = take(element, "data-input");
        // Any word but "no" makes it an input field, and "password" makes it one for passwords as
        // well.
        text->isInput = !input.empty() && input != "no";
        text->isPassword = input == "password";
        if (element.attribute("data-longest"))
            text->longest = static_cast<std::size_t>(std::max(1.0, read_Svg_Number(take(element, "data-longest"))));
        return text;
    }

    std::string name;
    pugi::xml_document& document;
    std::vector<std::string>& faults;
    svg_styles styles;
    // Built from the styles, so it has to stay declared after them: members are made in the order
    // of their declaration.
    svg_measure measure;
    std::shared_ptr<svg_drawing> drawn;
    // Counts through the whole drawing and not per clip, so no two layers get the same id.
    int layers = 0;
};

} // namespace

// Gives none only when the text cannot be parsed or its outermost element is not svg. All other
// faults are added to the list, and the art comes back in spite of them.
std::shared_ptr<const clip_art> read_Svg_Clip(const std::string& name, std::string_view text,
                                              std::vector<std::string>& faults) {
    pugi::xml_document document;
    const auto result =
        document.load_buffer(text.data(), text.size(), pugi::parse_default | pugi::parse_ws_pcdata_single);
    if (!result || std::string_view(document.document_element().name()) != "svg") {
        faults.push_back(
            name + ".svg: is no drawing: " + (result ? "the outermost element is not <svg>" : result.description()) +
            " (at byte " + std::to_string(result.offset) + ")");
        return nullptr;
    }
    // The document ends with this call. The art holds no nodes of it, only the text that read has
    // saved.
    return svg_reader(name, document, faults).read();
}

std::shared_ptr<const clip_art> read_Svg_File(const std::filesystem::path& file, std::vector<std::string>& faults) {
    const std::optional<std::string> text = read_File(file);
    if (!text) {
        faults.push_back(file.filename().string() + ": cannot be read");
        return nullptr;
    }
    // The file name without its ending becomes the name of the clip and stands at the front of the
    // names of all clips within it.
    return read_Svg_Clip(file.stem().string(), *text, faults);
}
