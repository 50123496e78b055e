/*
 * Draws the clips of attacks as SVG text from the rows of the attack table. A clip name such as
 * atk_12_shot reaches make, which finds row 12, lets a sketch write the text for the role "shot"
 * and passes it to read_Svg_Clip. The role picks one drawing method, which fills attributes and
 * body; start then builds the opening tag, the colours and the shared shape from what has been set
 * by then, so it comes last. Each shape is defined once per drawing and shown by reference
 * wherever a body appears. The type gives the colour, and the attack's number modulo 5 varies
 * tone, size, count and place.
 */
#include "attacks/attack_art.h"

#include "attacks/attack_row.h"
#include "platform/library.h"
#include "platform/report.h"
#include "platform/svg_art.h"

#include <array>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <numbers>

namespace {

// The same colour is written out as #33194A in the styles and in some bodies, while this constant
// only darkens tones. A new ink has to be changed in all of these places.
constexpr rgb ink = 0x33194A;
// Sets only the width of the beam's touching area. The beam's outline in draw_Beam is drawn by
// hand to about the same length, so both have to change together.
constexpr int beamLength = 300;

/// What each look is drawn from: one clear body of some 40 pixels that heads right. Class m is the colour of the type
/// with an ink line, p its pale tone, w the white heart.
struct body_row {
    // The key by which get_Body finds the row, so the order of the rows is free.
    look which;
    // Placed round the point 0,0, about which it is turned and scaled. Its classes get their
    // colours in start: besides m, p and w there are l for thin ink lines, g for white gloss, and
    // o and i for open lines.
    const char* drawn;
};
// Shapes made of open lines draw the same path twice, o below i. The ink is 7 wide and the pale
// line on it 3.5, which leaves an ink edge of 1.75 on either side.
constexpr body_row bodies[] = {
    {look::burst,
     R"svg(<path class="m" d="M0-18L4.5-7L15-13L9-2.5L20,2L8,5L11,16L1.5,9L-8,17L-6.5,5L-19,4L-9-2.5L-15-13L-4-7z"/>
<path class="w" transform="rotate(30) scale(.5)" d="M0-18L4.5-7L15-13L9-2.5L20,2L8,5L11,16L1.5,9L-8,17L-6.5,5L-19,4L-9-2.5L-15-13L-4-7z"/>)svg"},
    {look::slash,
     R"svg(<path class="m" d="M-12-18Q14-14 16,16Q4-6-12-18z"/><path class="w" d="M-3-12Q10-7 13,8Q7-5-3-12z"/>)svg"},
    {look::fist, R"svg(<path class="m" d="M-14-7Q-14-12-9-12H8Q15-12 15-5V5Q15,12 8,12H-7Q-14,12-14,5z"/>
<path class="l" d="M6-11V-5M10-10V-5M2-11V-5M-3,3Q4,6 10,2"/><path class="w" d="M-10-8Q-6-10-2-9V-6Q-7-7-10-4z"/>)svg"},
    {look::orb,
     R"svg(<circle class="m" r="13"/><circle class="p" cx="1" cy="1" r="8.5"/><circle class="w" cx="2" r="4.5"/>
<path class="g" d="M-8-3Q-7-8-2-9"/>)svg"},
    {look::shard,
     R"svg(<path class="m" d="M22,0L7-9L-15-6L-20,0L-14,6L7,9z"/><path class="p" d="M20-1L7-7L-14-5L-5-1z"/><path class="w" d="M7-7L-14-5L-5-2z"/>)svg"},
    {look::needle, R"svg(<path class="m" d="M22,0L-12-5Q-17,0-12,5z"/><path class="w" d="M12-1L-11-3V-1z"/>)svg"},
    {look::wave,
     R"svg(<path class="m" d="M-8-19Q17-15 17,0Q17,15-8,19Q4,10 4,0Q4-10-8-19z"/><path class="w" d="M2-13Q13-9 13,0Q13,6 9,10Q10,3 9-2Q8-8 2-13z"/>)svg"},
    {look::drop,
     R"svg(<path class="m" d="M-22,0Q-6-12 4-12A12,12 0 0 1 4,12Q-6,12-22,0z"/><path class="p" d="M-12,1Q-2-8 5-8A8,8 0 0 1 11-2Q2-4-12,1z"/><circle class="w" cx="7" cy="-4" r="2.5"/>)svg"},
    {look::flame,
     R"svg(<path class="m" d="M18,0C18,9 10,12 3,12C-6,12-11,8-22,9Q-14,5-14,2Q-19,1-24-3Q-15-4-9-9C-3-13 18-11 18,0z"/>
<path fill="#FFE14D" d="M13,1C13,7 7,9 2,8Q-5,7-12,6Q-5,2-6-2Q0-7 6-5Q13-4 13,1z"/><path class="w" d="M9,2Q8,6 2,5Q-2,3 2,0Q8-3 9,2z"/>)svg"},
    {look::spark,
     R"svg(<path class="m" d="M-22-5L-4-11L-7-3L9-9L5-1L22,5L1,11L4,4L-13,8L-8,0z"/><path class="w" d="M-12-5L-6-8L-9-1L5-6L1,1L13,5L5,7L7,2L-8,5L-4-1z"/>)svg"},
    {look::leaf,
     R"svg(<path class="m" d="M-16,0Q-9-14 8-11Q17-8 22,0Q17,8 8,11Q-9,14-16,0z"/><path class="p" d="M-10-2Q-4-10 8-8Q1-5-2-1z"/><path class="l" d="M-12,0H13"/>)svg"},
    {look::cloud,
     R"svg(<path class="m" d="M-17,8a8,8 0 0 1 2-15a10,10 0 0 1 18-4a9,9 0 0 1 13,9a6.5,6.5 0 0 1-1,10z"/><path class="p" d="M-13-1a7,7 0 0 1 6-4a8,8 0 0 1 12-2Q0-4-1,0Q-8-4-13-1z"/>)svg"},
    {look::wind,
     R"svg(<path class="o" d="M-20-6H8Q16-6 16-12Q14-17 9-15M-22,1H15Q22,2 20,8Q17,12 13,9M-14,8H3Q9,8 8,13"/>
<path class="i" d="M-20-6H8Q16-6 16-12Q14-17 9-15M-22,1H15Q22,2 20,8Q17,12 13,9M-14,8H3Q9,8 8,13"/>)svg"},
    {look::rock,
     R"svg(<path class="m" d="M-13-11L2-14L14-8L16,5L6,13L-9,12L-17,2z"/><path class="p" d="M-13-11L2-14L5-6L-4,1L-17,2z"/><path class="w" d="M-10-9L0-11L2-7L-5-4z"/>)svg"},
    {look::star,
     R"svg(<path class="m" d="M0-18Q3-6 18-4Q7,3 11,16Q0,9-11,16Q-7,3-18-4Q-3-6 0-18z"/><path class="w" d="M0-9Q2-3 8-2Q3,1 4,7Q0,4-4,7Q-3,1-8-2Q-2-3 0-9z"/>)svg"},
    {look::note,
     R"svg(<path class="m" d="M-3-17L14-21V6A6,5 0 1 1 9,1V-10L2-8V11A6,5 0 1 1-3,6z"/><path class="g" d="M0-13L10-15"/>)svg"},
    {look::heart,
     R"svg(<path class="m" d="M0,15C-23,0-16-15-8-15Q-1-15 0-8Q1-15 8-15C16-15 23,0 0,15z"/><path class="g" d="M-12-4Q-12-10-7-10"/>)svg"},
    {look::ring,
     R"svg(<ellipse class="o" rx="9" ry="17"/><ellipse class="i" rx="9" ry="17"/><ellipse class="i" cx="-9" rx="5" ry="10" opacity=".6"/>)svg"},
    {look::web, R"svg(<path class="o" d="M0-17V17M-15-9L15,9M-15,9L15-9M0-11L10-6V6L0,11L-10,6V-6z"/>
<path class="i" d="M0-17V17M-15-9L15,9M-15,9L15-9M0-11L10-6V6L0,11L-10,6V-6z"/>)svg"},
    {look::eye,
     R"svg(<path class="m" d="M-20,0Q0-19 20,0Q0,19-20,0z"/><circle class="w" r="7.5"/><circle fill="#33194A" cx="1" r="4"/><path class="g" d="M-12-3Q-6-9 0-9"/>)svg"},
    {look::claws,
     R"svg(<path class="m" d="M-16-17Q8-15 12,10Q-2-6-16-17zM-18-5Q1-2 5,17Q-7,5-18-5zM-4-19Q16-15 20,3Q8-9-4-19z"/>
<path class="w" d="M-6-12Q5-6 9,3Q1-7-6-12zM-9,0Q-1,4 2,11Q-4,5-9,0zM6-14Q14-9 17-3Q11-9 6-14z"/>)svg"},
    {look::palm,
     R"svg(<path class="m" d="M-17,5Q-18-6-9-8L8-16Q12-17 13-13Q13-11 10-10L17-9Q21-8 20-4Q20-2 17-2Q21-1 20,3Q19,5 16,5Q18,7 16,10Q14,12 11,11Q-2,15-11,12Q-16,11-17,5z"/>
<path class="l" d="M5-6L14-5M6,1L15,1M5,7L12,8"/><path class="w" d="M-13,1Q-12-4-6-5L-4-2Q-10-1-10,4z"/>)svg"},
    {look::foot,
     R"svg(<path class="m" d="M-15-15L-3-17L0-3Q9-2 16,3Q21,8 18,13H-14Q-17,13-16,8Q-14-2-15-15z"/><path class="l" d="M-15,8H18M3-1L1,3M8,1L6,5"/>
<path class="w" d="M-12-12L-7-13L-6-4L-10-3z"/>)svg"},
    {look::feather,
     R"svg(<path class="m" d="M22-9Q16,8-3,9L-6,5L-8,9Q-12,9-14,8L-22,13L-17,6Q-13-7 2-8L4-5L7-10Q15-12 22-9z"/><path class="l" d="M-18,9Q-4,3 14-6"/>
<path class="w" d="M-11,1Q-7-5 0-5L2-2Q-6,0-11,1z"/>)svg"},
    {look::flake,
     R"svg(<path class="o" d="M-17,0H17M-8-15L8,15M-8,15L8-15M-13-5L-9,0L-13,5M13-5L9,0L13,5"/><path class="i" d="M-17,0H17M-8-15L8,15M-8,15L8-15M-13-5L-9,0L-13,5M13-5L9,0L13,5"/>
<circle class="w" r="4"/>)svg"},
    {look::bubble,
     R"svg(<circle class="m" r="14" fill-opacity=".45"/><path class="g" d="M-9-2Q-8-9-1-10M8,6Q5,10 1,10"/><circle class="m" cx="-15" cy="11" r="5" fill-opacity=".6"/>
<circle class="w" cx="-16" cy="9" r="1.5"/>)svg"},
    {look::seed,
     R"svg(<path class="m" d="M20,0Q12,11-2,11Q-16,10-16,0Q-16-10-2-11Q12-11 20,0z"/><path fill="#33194A" d="M-17-7Q-7-9-4-1Q-6,8-17,7Q-21,0-17-7z"/>
<path class="w" d="M0-7Q8-7 12-3Q6-4 0-3z"/>)svg"},
    {look::stick,
     R"svg(<path class="m" d="M-13-5L10-5Q11-12 17-11Q23-8 19-2Q24,3 19,8Q13,11 10,5L-13,5Q-14,11-20,8Q-23,3-19,0Q-23-4-20-8Q-14-12-13-5z"/><path class="w" d="M-11-3H9V-1H-11z"/>)svg"},
    {look::gear,
     R"svg(<path class="m" d="M-4-18H4L5-13L10-11L14-14L18-9L14-5L15,0L19,3L17,9L11,9L8,13L9,18L2,19L0,14L-5,14L-9,18L-15,14L-13,9L-15,4L-20,2L-18-5L-13-5L-11-9L-13-14L-7-17L-4-13z"/>
<circle class="p" r="8"/><circle fill="#33194A" r="4"/>)svg"},
    {look::moon,
     R"svg(<path class="m" d="M7-17A18,18 0 1 0 7,17A14,14 0 0 1 7-17z"/><path class="w" d="M-2-13Q-12-9-12,0Q-11-7-2-13z"/><path class="w" d="M13-6L14.5-1.5L19,0L14.5,1.5L13,6L11.5,1.5L7,0L11.5-1.5z"/>)svg"},
    {look::sun,
     R"svg(<path class="m" d="M0-21L4-13L13-16L12-7L21,0L12,7L13,16L4,13L0,21L-4,13L-13,16L-12,7L-21,0L-12-7L-13-16L-4-13z"/><circle class="p" r="9.5"/><path class="g" d="M-5-1Q-4-5 0-6"/>)svg"},
};

// The row's own look wins; by_Type falls back on the type.
look get_Look(const attack_row& row) {
    // Indexed by the type's number without a check, so it needs one entry for each type, in the
    // order of their numbers. It has 20 entries, for types 0 to 19.
    static constexpr std::array byType = {look::burst, look::leaf,  look::drop,   look::wave,  look::flame,
                                          look::star,  look::wind,  look::needle, look::cloud, look::shard,
                                          look::rock,  look::spark, look::shard,  look::fist,  look::rock,
                                          look::orb,   look::slash, look::ring,   look::cloud, look::heart};
    return row.art == look::by_Type ? byType[static_cast<std::size_t>(row.type)] : row.art;
}

/// How far a body that heads right is turned to stand upright and head for neither side, in degrees.
int get_Turn_Upright(look which) {
    // SVG counts y downwards, so positive degrees turn clockwise: 90 makes what headed right point
    // down, -90 makes it point up.
    switch (which) {
    case look::needle:
    case look::shard:
    case look::drop:
    case look::flame:
    case look::seed:
        // The heavy end goes below: a drop hangs with its tail up, and a flame stands on its round
        // base with its tips up.
        return 90;
    case look::slash:
    case look::claws:
        return -45;
    case look::feather:
        return -65;
    case look::wave:
    case look::leaf:
    case look::wind:
    case look::ring:
    case look::palm:
        return -90;
    default:
        // The remaining shapes stay as they are drawn.
        return 0;
    }
}

std::string to_Text(rgb colour) {
    // Room for the hash sign, six digits and the closing zero. A value above 0xFFFFFF would lose
    // its last digits here.
    char text[8];
    std::snprintf(text, sizeof text, "#%06X", colour);
    return text;
}

/// Writes one drawing. Attacks of the same type and look differ in tone, number and place of what they show.
class sketch {
public:
    // Keeps a reference, so the row must outlive the sketch. The manner runs from 0 to 4; attack
    // 12 has manner 2.
    explicit sketch(const attack_row& what) : row(what), manner(row.num % 5) {}

    // Gives an empty text for a role it does not know, which make turns into no clip. A sketch is
    // good for one drawing, as a turn once set is not taken back.
    std::string write(const std::string& role) {
        // What is turned to its way leaves a trail. The others fly to any side as they are, so they stand upright and
        // glow all round. What has hit stands upright as well; only cuts run aslant.
        const look shown = get_Look(row);
        // The look decides this, not the role: a slash or claws keep their slant on a hit, but are
        // still turned for a shot that is not aimed.
        const bool cuts = shown == look::slash || shown == look::claws;
        // Has to come before start, which writes the turn into the shared shape. An "after" is
        // drawn like a hit but is not turned, and neither are the remaining roles.
        if (role == "hit" ? !cuts : (role == "shot" || role == "field") && !row.fly.aimed)
            turn = get_Turn_Upright(shown);
        if (role == "shot")
            draw_Shot();
        else if (role == "field")
            draw_Field();
        else if (role == "beam")
            draw_Beam();
        else if (role == "strike")
            draw_Strike();
        else if (role == "bite")
            draw_Bite();
        else if (role == "rider" || role == "bind")
            draw_Round();
        else if (role == "shield")
            draw_Shield();
        else if (role == "cast")
            draw_Cast();
        else if (role == "hit" || role == "after")
            draw_Hit();
        else if (role == "stage")
            draw_Stage();
        else
            return {};
        return start() + body + "</svg>";
    }

private:
    // Writes all that stands before the body: the tag with the attributes of the role, the styles,
    // and the shape under two names, b as it is and glow with a wide pale edge. The view runs from
    // -60 to 60 both ways, so 0,0 is the middle.
    std::string start() const {
        const rgb plain = row.type == NORMAL ? 0xF2DCB0 : get_Type_Color(row.type);
        // Odd manners go towards white and even ones towards ink, further with each step: 1 gives
        // 0.05 white, 2 gives 0.1 ink, 3 gives 0.15 white, 4 gives 0.2 ink. Manner 0 keeps the
        // plain colour.
        const rgb tone = mix(plain, manner % 2 ? 0xFFFFFF : ink, 0.05 * manner);
        const std::string main = to_Text(tone);
        // Taken from the shifted tone, not from the plain colour, so that both vary together.
        const std::string pale = to_Text(mix(tone, 0xFFFFFF, 0.6));
        // The turn sits inside the shared shape. A place given to put therefore moves and scales a
        // body that is turned already, and the glow is turned along with it.
        const std::string drawn = "transform=\"rotate(" + std::to_string(turn) + ")\">" + get_Body() + "</g>";
        // The rules for glow name its id, which outweighs the plain class rules, so the same shape
        // gets an edge 14 wide there.
        return R"svg(<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" viewBox="-60 -60 120 120" data-mouse="no" )svg" +
               attributes + "><style>.m{fill:" + main +
               ";stroke:#33194A;stroke-width:2;stroke-linejoin:round}.p{fill:" + pale +
               "}.w{fill:#fff}.l{fill:none;stroke:#33194A;stroke-width:1.5;stroke-linecap:round}" +
               ".g{fill:none;stroke:#fff;stroke-width:2;stroke-linecap:round}" +
               ".o,.i{fill:none;stroke-linecap:round;stroke-linejoin:round}.o{stroke:#33194A;stroke-width:7}.i{"
               "stroke:" +
               pale + ";stroke-width:3.5}#glow .m,#glow .o{stroke:" + pale +
               R"svg(;stroke-width:14}</style><defs><g id="b" )svg" + drawn + R"svg(<g id="glow" )svg" + drawn +
               "</defs>";
    }
    std::string get_Body() const {
        for (const body_row& one : bodies)
            if (one.which == get_Look(row))
                return one.drawn;
        // A look without a row leaves the shared shape empty; the rest of the drawing is still
        // written.
        return {};
    }
    /// The body at a place, with its keys.
    static std::string put(const std::string& place, const std::string& keys = {}, const std::string& more = {}) {
        // The keys belong to the outer group and the place to the body within. A key of x=4 thus
        // moves by 4 whole units even when the place scales by .45, and a key of scale works about
        // the middle of the picture, not of the body.
        return "<g" + (keys.empty() ? "" : " data-keys=\"" + keys + "\"") + " " + more +
               "><use xlink:href=\"#b\" transform=\"" + place + "\"/></g>";
    }
    /// What shines round a body at the same place.
    static std::string get_Glow(const std::string& place, const std::string& keys) {
        // Goes into the text before its body, since what comes later in SVG covers what came
        // before.
        return "<g data-keys=\"" + keys + R"svg("><use xlink:href="#glow" transform=")svg" + place + "\"/></g>";
    }
    // Four significant digits keep the keys short: 0.85 + 0.07 * 3 becomes 1.06.
    static std::string number(double value) {
        char text[16];
        std::snprintf(text, sizeof text, "%.4g", value);
        return text;
    }

    // The keys end on the values they begin with, so the eight frames can repeat without a jump.
    void draw_Shot() {
        attributes = R"svg(data-frames="8")svg";
        // From 0.85 for manner 0 up to 1.13 for manner 4.
        const std::string main = "scale(" + number(0.85 + 0.07 * manner) + ")";
        // A body that is turned to its way heads right here, so its trail lies to the left,
        // smaller and fainter the further back. Otherwise a glow takes the trail's place, as no
        // side is behind.
        if (row.fly.aimed)
            body = put("translate(-30,0) scale(.55)", "", R"svg(opacity=".35")svg") +
                   put("translate(-15,0) scale(.75)", "", R"svg(opacity=".6")svg");
        else
            body = get_Glow(main, "1: alpha=.35; 4: alpha=.55; 8: alpha=.35");
        // One small companion for manner 1 and two, swaying in turn, for 2 and 3. Manners 0 and 4
        // fly alone and differ by size.
        if (manner == 1)
            body += put("translate(-6,-15) scale(.45)", "1: x=0; 5: x=4; 8: x=0");
        if (manner == 2 || manner == 3)
            body += put("translate(-8,15) scale(.4)", "1: x=3; 4: x=0; 8: x=3") +
                    put("translate(-8,-15) scale(.4)", "1: x=0; 4: x=3; 8: x=0");
        body += put(main, "1: scale=1; 4: scale=1.08; 8: scale=1");
    }

    // Grows from half size past its full size and settles by frame 6, with its trail or glow
    // fading in behind it.
    void draw_Field() {
        // The body decides whom the shot touches, whatever is drawn.
        attributes = R"svg(data-frames="10" data-body="-24 -24 48 48")svg";
        if (row.fly.aimed)
            body = put("translate(-44,0) scale(.9)", "1: alpha=0; 6: alpha=.35") +
                   put("translate(-22,0) scale(1.2)", "1: alpha=0; 4: alpha=.6");
        else
            body = get_Glow("scale(1.6)", "1: alpha=0; 6: alpha=.5");
        body += put("scale(1.6)", "1: scale=.5; 3: scale=1.1; 6: scale=1");
    }

    // Starts at 0,0 and runs right, so the picture has to be turned about the user's end. The
    // touching area is 28 high, 14 to either side of the middle line, and does not follow the
    // swelling of the drawn beam.
    void draw_Beam() {
        const std::string length = std::to_string(beamLength);
        attributes = R"svg(data-frames="15" data-body="0 -14 )svg" + length + R"svg( 28")svg";
        body =
            R"svg(<g data-keys="1: scaleY=.3; 3: scaleY=1.1; 6: scaleY=.8; 9: scaleY=1.1; 13: scaleY=.9; 15: scaleY=.2">)svg"
            R"svg(<path class="m" d="M0-5Q150-13 276-12Q296-18 298-4Q306,0 298,5Q294,18 276,12Q150,13 0,5Q-5,0 0-5z"/>)svg"
            R"svg(<path class="p" d="M4-3Q150-8 280-7Q292-6 290,0Q292,6 280,6Q150,8 4,3z"/>)svg"
            R"svg(<path class="w" d="M8-1Q150-4 276-3Q284,0 276,2Q150,3 8,1z"/></g>)svg";
        // Two to four bodies run along the beam, above and below it in turn. Manner 1 has three,
        // which start at 30, 100 and 170 and each move on by 90.
        for (int i = 0; i < 2 + manner % 3; ++i)
            body += put("translate(30," + std::to_string(i % 2 ? 16 : -16) + ") scale(.5)",
                        "1: x=" + std::to_string(i * 70) + "; 15: x=" + std::to_string(i * 70 + 90));
    }

    // Draws one more body than there are blows, four frames apart, each seen for six frames, so
    // that neighbours overlap by two. The labels mark the frames of the hits.
    void draw_Strike() {
        // MULTI is drawn with five blows and so gets the labels a1 to a5.
        const int blows = row.fly.blows == MULTI ? 5 : row.fly.blows;
        // The clip is gone with its last hit, so each falls when its blow has been seen.
        constexpr int seen = 6;
        // One frame after the last body has gone. Two blows hit on frames 6 and 10; the third body
        // is seen from 9 to 14, and the clip ends on 15.
        const int end = seen + 1 + 4 * blows;
        std::string labels;
        for (int i = 0; i < blows; ++i)
            labels += "a" + std::to_string(i + 1) + ":" + std::to_string(seen + 4 * i) + " ";
        // The labels already end in a space, so "end" follows directly.
        attributes = "data-frames=\"" + std::to_string(end) + "\" data-labels=\"" + labels +
                     "end:" + std::to_string(end) + "\" data-stops=\"" + std::to_string(end) + "\"";
        for (int i = 0; i <= blows; ++i) {
            const int from = 1 + 4 * i;
            // Steps of 75 degrees keep following blows from falling on the same line; the result
            // lies between -60 and 119. Manner 2 gives 20, 95 and -10. This turn belongs to one
            // blow and hides the member of the same name, which stays 0 for a strike.
            const int turn = (manner * 40 + i * 75) % 180 - 60;
            const std::string on = "data-on=\"" + std::to_string(from) + "-" + std::to_string(from + seen - 1) + "\"";
            body += "<g " + on + " transform=\"rotate(" + std::to_string(turn) + ")\">" +
                    put("translate(6,0) scale(1.3)", std::to_string(from) + ": x=-26 scale=.4; " +
                                                         std::to_string(from + 2) + ": x=0 scale=1.15; " +
                                                         std::to_string(from + 5) + ": x=8 scale=1 alpha=.3") +
                    "</g>";
        }
    }

    // The jaws open until frame 3 and shut by frame 6, and the attack's own body flashes up
    // between them from frame 5 on.
    void draw_Bite() {
        attributes = R"svg(data-frames="9" data-labels="bite:2 end:7" data-plays="no" data-stops="9")svg";
        const std::string jaw =
            R"svg(<path class="m" d="M-24-4Q-24-18 0-18Q24-18 24-4L18-2L14,8L9-3L4,6L0-3L-4,6L-9-3L-14,8L-18-2z"/>)svg"
            R"svg(<path class="w" d="M-17-4L-14,4L-10-4zM17-4L14,4L10-4zM-7-4L-4,3L-1-4zM7-4L4,3L1-4z"/>)svg";
        // The lower jaw is the upper one mirrored. The mirror sits inside the group with the keys,
        // so a positive y still moves that jaw down.
        body = R"svg(<g data-keys="1: y=-12; 3: y=-20; 6: y=-2; 9: y=-2">)svg" + jaw + "</g>" +
               R"svg(<g data-keys="1: y=12; 3: y=20; 6: y=2; 9: y=2"><g transform="scale(1,-1)">)svg" + jaw +
               "</g></g>" +
               put("scale(.8)", "1: alpha=0; 5: alpha=0 scale=.4; 7: alpha=1 scale=1.3; 9: alpha=.5 scale=1.5");
    }

    // Three to five bodies circle the middle, evenly spread, at a distance of 26.
    void draw_Round() {
        const int count = 3 + manner % 3;
        attributes = R"svg(data-frames="24")svg";
        for (int i = 0; i < count; ++i) {
            const int at = 360 * i / count;
            // Frames 1 to 24 make 23 steps of 15 degrees, which is 345. The step back to frame 1
            // is the last 15, so the circling goes on evenly; a full 360 would show the same place
            // twice.
            body += "<g data-keys=\"1: turn=" + std::to_string(at) + "; 24: turn=" + std::to_string(at + 345) +
                    "\"><use xlink:href=\"#b\" transform=\"translate(0,-26) scale(.55)\"/></g>";
        }
    }

    // Breathes by a twentieth and is back at its first size on frame 30. The attack's body sits on
    // top of the ring, at its radius of 34.
    void draw_Shield() {
        attributes = R"svg(data-frames="30")svg";
        body =
            R"svg(<g data-keys="1: scale=1; 15: scale=1.05; 30: scale=1"><circle r="34" fill="#fff" opacity=".18"/>)svg"
            R"svg(<circle class="o" r="34" style="stroke-width:5"/><circle class="i" r="34" style="stroke-width:2.5"/>)svg"
            R"svg(<path class="g" d="M-26-8Q-22-22-8-27"/></g>)svg" +
            put("translate(0,-34) scale(.4)");
    }

    /// Where a body that flies out from the middle is on a frame.
    struct station {
        int frame;
        // Distance from the middle in units of the picture, not scaled by the size of the body.
        double away;
        double scale = 1;
        double alpha = 1;
    };
    /// One body on its way out, in degrees from the right.
    static std::string send_Out(int degrees, double size, std::initializer_list<station> way) {
        // The cosine and sine need radians. With y downwards, 90 degrees leads to the bottom: away
        // 36 gives x near 0 and y=36.
        const double angle = degrees * std::numbers::pi / 180;
        std::string keys;
        for (const station& at : way)
            keys += (keys.empty() ? "" : "; ") + std::to_string(at.frame) + ": x=" + number(at.away * std::cos(angle)) +
                    " y=" + number(at.away * std::sin(angle)) + " scale=" + number(at.scale) +
                    " alpha=" + number(at.alpha);
        // The body is turned by the same angle as its way, so one that heads right in the shared
        // shape points outwards as it flies.
        return put("rotate(" + std::to_string(degrees) + ") scale(" + number(size) + ")", keys);
    }

    void draw_Cast() {
        // An area attack reaches over the field and gets the large blast instead of the small ring
        // of bodies.
        if (row.by == delivery::area) {
            draw_Blast();
            return;
        }
        // Five to nine bodies. The angles are whole numbers, rounded down: manner 2 has seven, and
        // the second leaves at 51 + 22 = 73 degrees.
        const int count = 5 + manner;
        attributes = R"svg(data-frames="14" data-stops="14")svg";
        for (int i = 0; i < count; ++i)
            body += send_Out(360 * i / count + manner * 11, 0.55, {{1, 6, 0.3}, {4, 18}, {11, 36}, {14, 44, 1, 0}});
    }

    /// Runs out from the user over the field.
    void draw_Blast() {
        attributes = R"svg(data-frames="18" data-stops="18")svg";
        body =
            R"svg(<g data-keys="1: scale=.1; 4: scale=1.2; 14: scale=4.4 alpha=.5; 18: scale=5 alpha=0">)svg"
            R"svg(<circle class="p" r="32" opacity=".35"/><circle class="o" r="32" style="stroke-width:4"/><circle class="i" r="32" style="stroke-width:2"/></g>)svg"
            R"svg(<path class="w" data-on="1-4" transform="scale(2)" d="M0-18L4.5-7L15-13L9-2.5L20,2L8,5L11,16L1.5,9L-8,17L-6.5,5L-19,4L-9-2.5L-15-13L-4-7z"/>)svg";
        // 10, 10, 12, 12 or 14 for manners 0 to 4. The count must stay even, or two large bodies
        // with the long reach would be neighbours where the circle closes.
        const int count = 10 + 2 * (manner / 2);
        for (int i = 0; i < count; ++i) {
            const double reach = i % 2 ? 90 : 140;
            // A long way goes to 56 by frame 4, to 140 by frame 15, and fades out at 154; a short
            // one goes to 36, 90 and 99.
            body += send_Out(360 * i / count + manner * 11, i % 2 ? 0.7 : 1.1,
                             {{1, 6, 0.3}, {4, reach * 0.4}, {15, reach}, {18, reach * 1.1, 1, 0}});
        }
    }

    void draw_Hit() {
        attributes = R"svg(data-frames="12" data-stops="12")svg";
        // A white flash for three frames, over which the body springs up before it swells and
        // fades. Manners 0 to 4 tilt it from -28 to 28 degrees in steps of 14.
        body =
            R"svg(<path class="w" data-on="1-3" transform="scale(.9)" d="M0-18L4.5-7L15-13L9-2.5L20,2L8,5L11,16L1.5,9L-8,17L-6.5,5L-19,4L-9-2.5L-15-13L-4-7z"/>)svg" +
            put("rotate(" + std::to_string(manner * 14 - 28) + ") scale(1.4)",
                "1: scale=.4; 3: scale=1.15; 8: scale=1; 12: scale=1.2 alpha=0");
        for (int i = 0; i < 3; ++i)
            body += send_Out(120 * i + manner * 25, 0.4, {{1, 12, 1, 0}, {3, 20}, {12, 42, 1, 0}});
    }

    void draw_Stage() {
        attributes = R"svg(data-frames="8" data-stops="8")svg";
        // Two small bodies grow from the middle to their places low on either side, the right one
        // two frames later, and both stay at full size to the end.
        body = put("translate(-16,16) scale(.45)", "1: scale=.2; 5: scale=1") +
               put("translate(16,18) scale(.45)", "1: scale=.2; 7: scale=1");
    }

    const attack_row& row;
    int manner;
    std::string attributes;
    std::string body;
    /// Of everything drawn, in degrees.
    int turn = 0;
};

// A null answer means that this maker has no clip of that name.
std::shared_ptr<const clip_art> make(std::string_view name) {
    if (!name.starts_with("atk_"))
        return nullptr;
    int number = 0;
    const char* const last = name.data() + name.size();
    // Reads the digits after the prefix and stops at the first other character. The end is passed
    // along because a view need not end in a zero. Without digits, or with a number too large, the
    // number stays 0 and the row of 0 is looked up.
    const char* const role = std::from_chars(name.data() + 4, last, number).ptr;
    const attack_row* row = find_Attack_Row(number);
    // Nothing after the number means no role. This test also keeps role + 1 below within the name.
    if (!row || role == last)
        return nullptr;
    // Skips one character between number and role, whichever it is: "_shot" becomes "shot".
    const std::string drawn = sketch(*row).write(std::string(role + 1, last));
    std::vector<std::string> faults;
    std::shared_ptr<const clip_art> art = drawn.empty() ? nullptr : read_Svg_Clip(std::string(name), drawn, faults);
    // Faults do not withhold the clip: whatever the reader gave back is returned once they are
    // reported.
    for (const std::string& fault : faults)
        report_Once(fault);
    return art;
}

} // namespace

// Only hands over the maker; no clip is drawn by this call itself.
void add_Attack_Art() {
    library::get().add_Maker(make);
}
