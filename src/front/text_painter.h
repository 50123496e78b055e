#pragma once

#include "front/raster.h"
#include "platform/text_field.h"

#include <memory>

#include <pango/pangocairo.h>

/// Sets texts so that they never leave their boxes, and draws them.
class text_painter {
public:
    text_painter();

    /// The text at the size and turn of the transform, seen from the origin of the field.
    raster draw(const text_field& field, const matrix& size);
    /// Where the caret stands in an input field.
    rect get_Caret(const text_field& field);
    /// The place in the text, in bytes, that a point of an input field is nearest to.
    std::size_t find_Letter(const text_field& field, point at);

private:
    struct release {
        void operator()(gpointer object) const { g_object_unref(object); }
    };
    struct setting {
        std::unique_ptr<PangoLayout, release> layout;
        /// From the layout's own coordinates to those of the field.
        matrix place;
    };
    void look_For(const std::string& name) const;
    setting lay_Out(const text_field& field);
    void set_Text(PangoLayout* layout, const text_field& field, const std::string& text, double width);

    std::unique_ptr<PangoContext, release> context;
};
