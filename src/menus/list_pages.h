#pragma once

#include "platform/events.h"

#include <algorithm>
#include <string>

/// Which part of a long list a menu shows. Two arrows lead from page to page; each is there only while it leads
/// somewhere.
class list_pages {
public:
    /// `keys` begins the names of the areas that are pressed, such as "butt_" of "butt_left" and "butt_right".
    list_pages(int entriesOnAPage, std::string keys) : perPage(entriesOnAPage), prefix(std::move(keys)) {}

    int page = 1;

    int get_First() const { return (page - 1) * perPage; }
    int get_End(int count) const { return std::min(page * perPage, count); }
    /// The page that holds an entry.
    int find_Page(int entry) const { return entry / perPage + 1; }
    int get_Last(int count) const { return std::max(1, (count + perPage - 1) / perPage); }

    /// Shows the arrows that a list of that length needs, and in "pageInfo" where one is.
    void show_Arrows(clip& shownIn, int count);
    /// True when an arrow was clicked; the page is then another one.
    bool click(const clip& shownIn, const mouse_event& event);
    /// The entry that was clicked in one of the places "item_1", "item_2" and so on, or -1.
    int find_Clicked(const clip& shownIn, const mouse_event& event, const std::string& places) const;

private:
    int perPage;
    std::string prefix;
};
