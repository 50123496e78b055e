/*
 * Reads the text that describes creature parts into tables once and answers look-ups by name from
 * then on. The constructor goes line by line, remembers the current [section] and hands each name
 * with its entry to read, which picks a grammar by section and takes the entry apart with an
 * entry_reader. A mistake does not stop the reading: the reader keeps its first fault, hands out
 * filler values after it, and read makes one message of it. Tables fill in the order of the text,
 * and parts look at the shapes read so far, so shapes must stand above the parts that use them.
 */
#include "painter/kit.h"

#include "catalogue/constants.h"
#include "painter/design.h"
#include "platform/data_file.h"
#include "platform/report.h"
#include "records/profile_critter.h"

#include <algorithm>
#include <functional>

namespace painting {

namespace {

constexpr const char* fileName = "creature-parts.txt";

/// Takes an entry word by word. What cannot be read is noted once, and the rest of the entry does not count.
class entry_reader {
public:
    // The words are only views, so the text they come from has to outlive the reader.
    explicit entry_reader(std::string_view text) : words(read_Words(text)) {}

    bool is_Empty() const { return next >= words.size(); }
    std::string_view peek() const { return is_Empty() ? std::string_view() : words[next]; }
    // Takes the next word. At the end of the entry it notes what was expected and gives an empty
    // view without moving on, so callers may go on asking.
    std::string_view word(const char* what) {
        if (is_Empty())
            fail(std::string("lacks ") + what);
        return is_Empty() ? std::string_view() : words[next++];
    }
    double number(const char* what) { return read_Number(word(what)); }
    /// Numbers parted by commas.
    std::vector<double> numbers(const char* what, std::size_t least, std::size_t most) {
        std::string_view text = word(what);
        std::vector<double> read;
        // Runs at least once: "1,2" gives two pieces, and an empty word still goes through
        // read_Number as one empty piece.
        for (bool isLast = false; !isLast;) {
            const auto comma = text.find(',');
            isLast = comma == std::string_view::npos;
            read.push_back(read_Number(text.substr(0, comma)));
            text = isLast ? std::string_view() : text.substr(comma + 1);
        }
        if (read.size() < least || read.size() > most)
            fail(std::string(what) + " has " + std::to_string(read.size()) + " numbers");
        // Fills up with zeros, or cuts, to the full count even after a fault, so callers can use
        // every index below most. A zero is also how they see that an optional number was left
        // out.
        read.resize(most);
        return read;
    }
    place at(const char* what) {
        const std::vector<double> p = numbers(what, 3, 3);
        return {p[0], p[1], p[2]};
    }
    // A word that is no number is noted and counts as 1, so that the rest of the entry can still
    // be gone through.
    double read_Number(std::string_view text) {
        const std::optional<double> number = to_Exact<double>(text);
        if (!number)
            fail("\"" + std::string(text) + "\" is no number");
        return number.value_or(1);
    }
    // Keeps only the first fault, as later ones often just follow from it.
    void fail(const std::string& what) {
        if (fault.empty())
            fault = what;
    }
    /// The name of a colour of the palettes.
    std::string colour(std::string_view name) {
        if (!is_Colour(name))
            fail("there is no colour \"" + std::string(name) + "\"");
        return std::string(name);
    }
    const std::string& get_Fault() const { return fault; }

private:
    std::vector<std::string_view> words;
    // The word to take next; equal to the number of words once all are taken.
    std::size_t next = 0;
    // Empty as long as nothing went wrong, which is how kit::read tells a good entry.
    std::string fault;
};

// Cuts at each separator and keeps empty pieces, so "a||b" cut at "|" gives three. Text without a
// separator comes back as one piece.
std::vector<std::string_view> split_At(std::string_view text, std::string_view between) {
    std::vector<std::string_view> pieces;
    for (;;) {
        const auto at = text.find(between);
        pieces.push_back(text.substr(0, at));
        if (at == std::string_view::npos)
            return pieces;
        text = text.substr(at + between.size());
    }
}

// Reads one or more solids joined by "+", as in "ball 0,1,0 3 + tube 0,0,0,2 0,5,0,1". The row is
// filled in place, and words left over at the end are a fault.
std::vector<solid_row> read_Solids(entry_reader& from) {
    std::vector<solid_row> all;
    do {
        solid_row& row = all.emplace_back();
        const std::string_view is = from.word("a tube, ball or drum");
        if (is == "tube") {
            row.is = solid::kind::tube;
            // A tube has no fixed number of knots, so it goes on until the "+" of the next solid
            // or the end.
            while (!from.is_Empty() && from.peek() != "+") {
                const std::vector<double> k = from.numbers("a knot", 4, 4);
                row.knots.push_back({k[0], k[1], k[2], k[3]});
            }
            if (row.knots.size() < 2)
                from.fail("a tube needs two knots");
        } else if (is == "ball" || is == "drum") {
            row.is = is == "ball" ? solid::kind::ball : solid::kind::drum;
            row.middle = from.at("a middle");
            const bool isDrum = is == "drum";
            // A ball takes one to three numbers, a drum exactly four, the last being its corner.
            // Missing ones arrive as 0.
            std::vector<double> r = from.numbers("its size", isDrum ? 4 : 1, isDrum ? 4 : 3);
            // One number means equally wide all round: "5" arrives as 5,0,0 and becomes 5,5,5.
            if (r[1] == 0)
                r[1] = r[2] = r[0];
            // Two numbers, such as "5,3", arrive as 5,3,0 and leave the third radius open, which
            // is not allowed.
            if (r[2] == 0)
                from.fail("its size has 2 numbers");
            row.radii = {r[0], r[1], r[2]};
            row.corner = isDrum ? r[3] : 0;
        } else {
            from.fail("\"" + std::string(is) + "\" is no tube, ball or drum");
        }
    } while (from.peek() == "+" && from.word("more") == "+");
    if (!from.is_Empty())
        from.fail("does not know \"" + std::string(from.peek()) + "\"");
    return all;
}

// Reads an anchor, a colour and then what the first letter of the anchor asks for. S and R take a
// shape and sizes at once; for the other letters the next word decides between a plate and solids.
part_row read_Part_Row(entry_reader& from, const std::function<bool(std::string_view)>& isCutout) {
    part_row row;
    row.anchor = from.word("an anchor");
    const char on = row.anchor.empty() ? ' ' : row.anchor[0];
    const std::string_view colours = from.word("a colour");
    // Without a slash this is the whole length, so all of the word is the fill. "main/soft" gives
    // 4: fill "main", inner "soft".
    const auto slash = std::min(colours.find('/'), colours.size());
    row.fill = from.colour(colours.substr(0, slash));
    if (slash < colours.size())
        row.inner = from.colour(colours.substr(slash + 1));
    if (on == 'S' || on == 'R') {
        row.is = on == 'S' ? part_row::kind::spine : part_row::kind::ring;
        row.shape = from.word("a shape");
        if (!isCutout(row.shape))
            from.fail("there is no shape \"" + row.shape + "\"");
        if (on == 'R') {
            // The number of a ring stands right behind its letter: "R5" gives a count of 5.
            row.count = static_cast<int>(from.read_Number(std::string_view(row.anchor).substr(1)));
            row.start = from.number("a start");
        }
        row.length = from.number("a length");
        row.width = from.number("a width");
        return row;
    }
    // The length is tested first, because the digit is looked up at index 1.
    if (row.anchor.size() < 2 || std::string_view("HNWBTG").find(on) == std::string_view::npos ||
        (row.anchor[1] != '1' && row.anchor[1] != '2'))
        from.fail("there is no anchor \"" + row.anchor + "\"");
    // A known shape makes this a plate. The test comes before that for edges and solids, so a
    // shape with the name of one of those would win over it.
    if (isCutout(from.peek())) {
        row.is = part_row::kind::plate;
        row.shape = from.word("a shape");
        row.base = from.at("a base");
        row.along = from.at("a direction");
        row.width = from.number("a width");
        if (!from.is_Empty())
            row.facing = from.at("where it faces");
        return row;
    }
    // The edge is optional and has to be taken off here, since read_Solids expects a tube, ball or
    // drum as its first word.
    if (const std::string_view edge = from.peek(); edge == "fur" || edge == "wool" || edge == "facet")
        row.shape = from.word("an edge");
    row.solids = read_Solids(from);
    return row;
}

// Reads a fill, then settings in any order, then either an oval or a path. Settings count only
// before the path begins; after that each word belongs to it.
eye_shape read_Eye_Shape(entry_reader& from) {
    eye_shape shape;
    const std::string_view fill = from.word("a colour");
    // Only the first letter is kept as the key; "-" means no fill.
    shape.fill = fill == "-" || fill.empty() ? '\0' : fill[0];
    std::string path;
    while (!from.is_Empty()) {
        const std::string_view word = from.word("more");
        // "line=k2" gives stroke k and width 2. More than six characters are needed for the key
        // and at least one digit.
        if (path.empty() && word.starts_with("line=") && word.size() > 6) {
            shape.stroke = word[5];
            shape.width = from.read_Number(word.substr(6));
        } else if (path.empty() && word.starts_with("alpha=")) {
            shape.alpha = from.read_Number(word.substr(6));
        } else if (path.empty() && word.starts_with("light=")) {
            shape.toLight = from.read_Number(word.substr(6));
        } else if (path.empty() && word == "oval") {
            const std::vector<double> middle = from.numbers("a middle", 2, 2), radii = from.numbers("a size", 2, 2);
            shape.line = outline::ellipse({middle[0], middle[1]}, radii[0], radii[1]);
            return shape;
        } else {
            // The entry was split at spaces, so the path is put together again with single ones.
            path += (path.empty() ? "" : " ") + std::string(word);
        }
    }
    if (!shape.line.add_Path(path))
        from.fail("\"" + path + "\" is no line");
    return shape;
}

rgb read_Colour(entry_reader& from) {
    const std::string_view text = from.word("a colour");
    if (text.size() != 6 || text.find_first_not_of("0123456789ABCDEFabcdef") != std::string_view::npos)
        from.fail("\"" + std::string(text) + "\" is no colour");
    return read_Hex(text);
}

} // namespace

// The file is read at the first call and kept for the rest of the run; later changes to it are not
// seen.
const kit& kit::get() {
    static const kit only(read_Data_File(fileName));
    return only;
}

// A section holds until the next line that starts with "[". The name is taken as it stands before
// the first colon, while further colons belong to the entry. Faults are collected first and
// reported at the end.
kit::kit(std::string_view text) {
    std::string section;
    for (const data_line& line : read_Lines(text)) {
        const std::string where = std::string(fileName) + ":" + std::to_string(line.number);
        const auto colon = line.text.find(':');
        if (line.text.starts_with('['))
            section = line.text.substr(1, line.text.find(']') - 1);
        else if (colon == std::string_view::npos)
            faults.push_back(where + ": needs a name and a colon");
        else
            read(section, std::string(line.text.substr(0, colon)), trim(line.text.substr(colon + 1)), where);
    }
    for (const std::string& fault : faults)
        report_Once(fault);
}

// Stores one entry in the table of its section. Solids, patches and parts are built aside and move
// into their table only without a fault. Skulls have no data: being listed under names is all that
// pick needs.
void kit::read(const std::string& section, const std::string& name, std::string_view entry, const std::string& where) {
    // Comes before the reading, so has and pick also know entries with faults; the look-ups then
    // give nothing for those that were not stored.
    names[section][name] = true;
    // The first fault of an entry is enough.
    std::string fault;
    const auto note = [&fault](const entry_reader& from) {
        if (fault.empty())
            fault = from.get_Fault();
    };
    if (section == "coats") {
        const std::vector<std::string_view> all = split_At(entry, "|");
        if (all.size() != 4)
            fault = "needs four coats";
        // Looks at no more than four pieces, as the array has no room for a fifth.
        for (std::size_t i = 0; i < std::min<std::size_t>(all.size(), 4); ++i) {
            entry_reader from(all[i]);
            for (rgb& colour : coats[name][i])
                colour = read_Colour(from);
            note(from);
        }
    } else if (section == "shapes") {
        for (std::string_view word : read_Words(entry)) {
            // "50,100!" is stored as the point 0.5,1 twice in a row; without the sign it is stored
            // once. The sign is cut off before the numbers are read.
            const bool isCorner = word.ends_with('!');
            entry_reader from(word.substr(0, word.size() - isCorner));
            const std::vector<double> p = from.numbers("a point", 2, 2);
            cutouts[name].insert(cutouts[name].end(), isCorner ? 2 : 1, {p[0] / 100, p[1] / 100});
            note(from);
        }
    } else if (section == "eyes") {
        for (const std::string_view one : split_At(entry, ";")) {
            entry_reader from(one);
            eyes[name].push_back(read_Eye_Shape(from));
            note(from);
        }
    } else if (section == "muzzles" || section == "beaks") {
        entry_reader from(entry);
        std::vector<solid_row> read = read_Solids(from);
        note(from);
        if (fault.empty())
            solids[name] = std::move(read);
    } else if (section == "patterns") {
        entry_reader from(entry);
        patch_row row;
        row.isOnBody = from.word("T or H") == "T";
        row.fill = from.colour(from.word("a colour"));
        for (double* value : {&row.azimuth, &row.elevation, &row.width, &row.height})
            *value = from.number("four numbers");
        note(from);
        if (fault.empty())
            patches[name] = std::move(row);
    } else if (section == "parts") {
        part made;
        for (const std::string_view one : split_At(entry, " ; ")) {
            entry_reader from(one);
            const part_row& row = made.rows.emplace_back(
                read_Part_Row(from, [this](std::string_view shape) { return cutouts.contains(shape); }));
            // The root comes from the first plate or solid. Spines and rings are passed over, so a
            // part made only of them has no root.
            if (!made.root && row.is == part_row::kind::plate)
                made.root = row.base;
            else if (!made.root && row.is == part_row::kind::solids && !row.solids.empty())
                made.root = row.solids.front().get_Start();
            note(from);
        }
        if (fault.empty())
            parts[name] = std::move(made);
    } else if (section != "skulls") {
        fault = "stands under \"" + section + "\", which there is not";
    }
    if (!fault.empty())
        faults.push_back(where + ": \"" + name + "\": " + fault);
}

bool kit::has(std::string_view section, std::string_view name) const {
    const auto entries = names.find(section);
    return entries != names.end() && entries->second.contains(name);
}

// The order of the words decides, not that of the file: the first word that the section knows is
// taken.
std::string kit::pick(std::string_view section, const std::vector<std::string>& words, std::string_view usual) const {
    const auto known = std::ranges::find_if(words, [&](const std::string& word) { return has(section, word); });
    return known == words.end() ? std::string(usual) : *known;
}

namespace {

/// What is missing or broken is as good as nothing.
template <class table>
const auto& find_Or_None(const table& all, std::string_view name) {
    // One empty value for each kind of table. It is static because callers get a reference to it.
    static const typename table::mapped_type none{};
    const auto found = all.find(name);
    return found == all.end() ? none : found->second;
}

/// The signs behind the name of a part say how large it is.
std::string_view get_Plain_Name(std::string_view word) {
    // "horn++" becomes "horn". As find_Part cuts every name like this, a part whose own name holds
    // "+" or "-" cannot be found.
    return word.substr(0, word.find_first_of("+-"));
}

} // namespace

// Types outside the range count as NORMAL, and SHADOW takes the coats of DARK. The letter is
// clamped, so "a" gives 0, "d" gives 3, and letters after "d" also give 3.
std::array<rgb, 3> kit::get_Coat(int type, char letter) const {
    const bool isType = type >= GRASS && type <= FAIRY;
    const std::string& name = get_Type_Name(!isType ? NORMAL : type == SHADOW ? DARK : type);
    return find_Or_None(coats, name)[static_cast<std::size_t>(std::clamp(letter - 'a', 0, 3))];
}

const std::vector<point>& kit::get_Cutout(std::string_view name) const {
    return find_Or_None(cutouts, name);
}

const std::vector<eye_shape>& kit::get_Eye(std::string_view name) const {
    return find_Or_None(eyes, name);
}

const std::vector<solid_row>& kit::get_Solids(std::string_view name) const {
    return find_Or_None(solids, name);
}

// The pointer leads into the table, which does not change after the constructor, so it holds as
// long as the kit does.
const part* kit::find_Part(std::string_view name) const {
    const auto found = parts.find(get_Plain_Name(name));
    return found == parts.end() ? nullptr : &found->second;
}

const patch_row* kit::find_Patch(std::string_view name) const {
    const auto found = patches.find(name);
    return found == patches.end() ? nullptr : &found->second;
}

} // namespace painting
