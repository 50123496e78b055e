/*
 * Answers questions that need a node's whole chain of holders, from the node itself outward.
 */
#include "platform/node.h"

#include "platform/clip.h"
#include "platform/drawing.h"

node::~node() {
    if (holder)
        holder->forget_Child(*this);
}

bool node::is_In(const node& outer) const {
    for (const node* n = this; n; n = n->holder) {
        if (n == &outer)
            return true;
    }
    return false;
}

matrix node::get_Stage_Matrix() const {
    matrix place = get_Matrix();
    // Starts at the innermost holder, so each pass wraps the place reached so far.
    for (const clip* c = holder; c; c = c->get_Holder())
        place = place.inside(c->get_Matrix());
    return place;
}

rect shape::get_Content_Bounds() const {
    return myPicture ? myPicture->bounds : rect{};
}
