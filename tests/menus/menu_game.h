#pragma once

#include "platform/own_folder.h"
#include "platform/services.h"
#include "platform/text_field.h"
#include "records/account.h"
#include "root/assets.h"
#include "root/main.h"

#include <map>
#include <string>
#include <vector>

#include <gmock/gmock.h>

/// A service that answers what the test says, when it says it.
struct scripted_web : network {
    struct request : web_request {
        state get_State() const override { return now; }
        const std::string& get_Reply() const override { return reply; }
        state now = state::waiting;
        std::string reply;
    };
    std::shared_ptr<web_request> post(const std::string&, const form& fields) override {
        sent.emplace_back(fields.begin(), fields.end());
        last = std::make_shared<request>();
        return last;
    }
    bool open_Page(const std::string& address) override {
        pages.push_back(address);
        return hasBrowser;
    }

    std::vector<std::map<std::string, std::string>> sent;
    std::vector<std::string> pages;
    bool hasBrowser = true;
    std::shared_ptr<request> last;
};

/// The whole game with its real art, played without a window.
class menu_game : public testing::Test {
protected:
    menu_game() {
        get_Services() = services();
        get_Services().web = web;
        account::MUSIC_VOLUME = 0.3;
        account::EFFECTS_VOLUME = 0.5;
        account::SHOW_BATTLE_TEXT = true;
        open_Assets(find_Own_Folder("assets"));
        start();
    }

    /// Opens the game, or closes and opens it again on the same machine.
    void start(const std::string& sponsor = "main") {
        game.emplace();
        myStage.emplace();
        myStage->root.add_Child(*game);
        game->init(*myStage, sponsor);
    }
    ~menu_game() override { game.reset(); }

    gameObj_Screen& get_Screen() { return *game->get_Main().get_Screen(); }
    /// The background of the dialog that is open, or else of the screen.
    clip& get_Front() {
        gameObj_Screen* front = &get_Screen();
        while (front->get_Popup())
            front = front->get_Popup();
        return *front->get_BG();
    }
    std::string get_Front_Name() { return get_Front().get_Art()->name; }

    /// Presses and releases where the pointer really hits that part; false when nothing of it can be reached.
    bool click(const std::string& path) {
        const node* part = get_Front().find(path);
        if (!part || !part->is_On_Frame())
            return false;
        const rect box = part->get_Stage_Bounds();
        for (const point at : {box.middle(), point{box.x + box.width / 4, box.middle().y},
                               point{box.x + box.width / 4, box.y + box.height / 4}}) {
            const clip* under = myStage->root.find_Under(at);
            if (under && under->is_In(*part)) {
                click_At(at.x, at.y);
                return true;
            }
        }
        return false;
    }
    void click_At(double x, double y) {
        wait_For_Light();
        myStage->mouse_Down({x, y});
        myStage->mouse_Up({x, y});
    }
    void tick(int times = 1) {
        for (int i = 0; i < times; ++i)
            myStage->tick();
    }
    /// A new screen takes no press before it can be seen.
    void wait_For_Light() {
        while (game->get_Main().is_Dark())
            tick();
    }
    void answer(const std::string& reply) {
        web->last->reply = reply;
        web->last->now = web_request::state::answered;
        tick(2);
    }

    std::shared_ptr<scripted_web> web = std::make_shared<scripted_web>();
    std::optional<stage> myStage;
    std::optional<kova3_main_web> game;
};
