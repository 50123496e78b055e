/*
 * Picks the label of a field's frame from its focus and from the refusal that check_Filled leaves
 * behind for the next run.
 */
#include "menus/input_frame.h"

#include "platform/text_field.h"

void input_frame::run(clip& background) const {
    const text_field* field = background.find_Text(name);
    clip* frame = background.find_Clip(name + "_frame");
    if (!field || !frame || !field->is_On_Frame())
        return;
    // Refusal outranks focus, but one typed character hides it; emptying the field again brings it
    // back until the next check.
    const char* label = refused && field->text.empty() ? "refused" : field->hasFocus ? "typing" : "plain";
    if (frame->get_Label() != label)
        frame->stop_At(label);
}

bool input_frame::check_Filled(clip& background) {
    refused = background.get_Text(name).text.empty();
    return !refused;
}
