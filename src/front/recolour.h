#pragma once

#include "front/raster.h"
#include "platform/node.h"

/// Lays a colour over all that is drawn.
void lay_Over(raster& drawn, const tint& colour);
/// The outside of the shape, spread out softly in one colour.
raster make_Glow(const raster& shape, const glow& shine);
