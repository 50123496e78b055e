#include "fuzz/readers.h"

#include "catalogue/utilities.h"
#include "items/finder_items.h"
#include "platform/data_file.h"
#include "platform/own_folder.h"
#include "records/account.h"
#include "save_service/schema.h"
#include "save_service/story_store.h"

#include <cstdlib>

namespace {

void open_Catalogue() {
    if (utilities::ITEM_UTILITY)
        return;
    set_Asset_Folder(find_Own_Folder("assets"));
    utilities::ITEM_UTILITY = std::make_unique<finder_Items>();
}

void demand(bool what) {
    if (!what)
        std::abort();
}

/// Puts the right length before the blocks: a wrong one is found at once, and nothing behind it would ever be read.
form_values close_Blocks(form_values values, std::initializer_list<const char*> keys) {
    for (const char* key : keys) {
        dataExtracter block(values[key]);
        block.close_Block();
        values[key] = block.data;
    }
    return values;
}

void read_Reply(const form_values& reply) {
    gameObj root(nullptr);
    account player("ada@home.example", "sweets", root);
    if (player.load_Story_Data(reply)) {
        for (int slot = 1; slot <= 3; ++slot)
            demand(!player.get_Story_Profile(slot) || player.get_Story_Profile(slot)->getMoney() >= 0);
    }
    player.set_Story_Profile(1, std::make_unique<profile_story>(1));
    account::playerProfile = player.get_Story_Profile(1);
    account::playerProfile->setMoney(5);
    static_cast<void>(player.check_Sum(reply));
    const bool isLoaded = player.load_Story_Profile_Data(reply);
    // Whole or not at all, and what was loaded can be saved again.
    const profile_story& story = *account::playerProfile;
    demand(isLoaded ? story.getMoney() >= 0
                    : story.getMoney() == 5 && story.critterList.empty() && story.get_Inventory().empty());
    demand(story.check_Legal_Save());
}

void read_Request(form_values request) {
    form_values info;
    if (!read_Form(request["extra"], info))
        return;
    // No fuzzer guesses the check value, and whoever knows how to make it gets past it anyway.
    request["extra5"] = convertIntToString(create_Check_Sum(request["extra3"] + info["CS"]));
    story_save save;
    std::string reason;
    if (!save.read(request, reason)) {
        demand(!reason.empty());
        return;
    }
    static database data(":memory:");
    static const bool isReady = [] {
        for (const char* step : get_Schema_Steps())
            data.run_Script(step);
        data.run("INSERT INTO accounts (email, password) VALUES (?, ?)", "ada@home.example", "");
        return true;
    }();
    demand(isReady);
    story_store store(data);
    const std::string answer = store.save_Story(1, 1, save, "first");
    if (answer.starts_with("Result=Success")) {
        // Whatever the service takes, the game takes as well.
        const std::string loaded = store.load_Story(1, 1).get_Text();
        gameObj root(nullptr);
        account player("ada@home.example", "sweets", root);
        form_values reply;
        demand(read_Form(store.list_Stories(1).get_Text(), reply) && player.load_Story_Data(reply));
        account::playerProfile = player.get_Story_Profile(1);
        reply.clear();
        demand(read_Form(loaded, reply) && player.check_Sum(reply) && player.load_Story_Profile_Data(reply));
        demand(store.delete_Story(1, 1, "").get_Text() == "Result=Success");
        // The next request may begin the same story.
        data.run("DELETE FROM beginnings");
    }
}

} // namespace

void read_Reply(std::string_view body) {
    open_Catalogue();
    form_values reply;
    if (!read_Form(body, reply))
        return;
    read_Reply(reply);
    read_Reply(close_Blocks(reply, {"extra", "extra2", "extra3", "extra4"}));
}

void read_Request(std::string_view body) {
    open_Catalogue();
    form_values request;
    if (!read_Form(body, request))
        return;
    read_Request(request);
    read_Request(close_Blocks(request, {"extra2", "extra3", "extra4"}));
}
