/*
 * Measures the clip while body is empty and keeps that, then applies the clip's present place and
 * scale.
 */
#include "battle/candy.h"

rect candy::get_Body() const {
    if (body.empty())
        body = gfx.get_Content_Bounds();
    return {gfx.x + body.x * gfx.scaleX, gfx.y + body.y * gfx.scaleY, body.width * gfx.scaleX,
            body.height * gfx.scaleY};
}
