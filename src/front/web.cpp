#include "front/web.h"

#include "platform/report.h"
#include "platform/web_form.h"

#include <csignal>
#include <cstdlib>
#include <sstream>
#include <utility>
#include <vector>

#include <SDL.h>
#include <curl/curl.h>
#include <unistd.h>

namespace {

/// Seconds until a request without an answer has failed.
constexpr long patience = 20;
/// Longer answers are none of ours.
constexpr std::size_t longest = 16 << 20;

std::string write_Form(const network::form& fields) {
    std::string body;
    for (const auto& [name, value] : fields)
        body += (body.empty() ? "" : "&") + write_Form_Value(name) + "=" + write_Form_Value(value);
    return body;
}

/// SDL leaves pages to this program, and does not notice when it is missing.
bool has_Opener() {
    const char* const path = std::getenv("PATH");
    std::istringstream folders(path ? path : "");
    for (std::string folder; std::getline(folders, folder, ':');) {
        if (access((folder + "/xdg-open").c_str(), X_OK) == 0)
            return true;
    }
    return false;
}

} // namespace

struct web_client::line {
    CURLM* all = curl_multi_init();
    std::filesystem::path certificate;
    /// Those that wait for the service beside the game.
    std::vector<request*> early;
    int open = 0;

    line() = default;
    line(const line&) = delete;
    line& operator=(const line&) = delete;
    ~line() { curl_multi_cleanup(all); }

    void move_On();
};

class web_client::request : public web_request {
public:
    request(std::shared_ptr<line> onto, std::string where, const form& fields, companion_finder findCompanion)
        : myLine(std::move(onto)), address(std::move(where)), body(write_Form(fields)),
          find_Companion(std::move(findCompanion)) {
        ++myLine->open;
        if (!find_Companion || !address.starts_with(companion)) {
            start({});
        } else {
            myLine->early.push_back(this);
            look(true);
        }
    }
    request(const request&) = delete;
    request& operator=(const request&) = delete;

    ~request() override {
        if (now == state::waiting)
            end(state::failed);
    }

    state get_State() const override {
        if (now == state::waiting)
            myLine->move_On();
        return now;
    }
    const std::string& get_Reply() const override { return reply; }

    /// Sends it once the service beside the game is ready.
    void look(bool isNew) {
        const std::optional<std::string> found = find_Companion(isNew);
        if (!found)
            return;
        std::erase(myLine->early, this);
        if (found->starts_with('/'))
            start(*found);
        else
            answer(*found);
    }

    /// In place of the service; an empty text says that none came.
    void answer(const std::string& text) {
        reply = text;
        end(reply.empty() ? state::failed : state::answered);
    }

    void end(state how) {
        now = how;
        std::erase(myLine->early, this);
        if (handle)
            curl_multi_remove_handle(myLine->all, handle.get());
        --myLine->open;
    }

private:
    struct release {
        void operator()(CURL* handle) const { curl_easy_cleanup(handle); }
    };

    void start(const std::string& socketFile) {
        handle.reset(curl_easy_init());
        const auto take = +[](char* data, std::size_t, std::size_t count, void* self) -> std::size_t {
            std::string& reply = static_cast<request*>(self)->reply;
            if (reply.size() + count > longest)
                return 0;
            reply.append(data, count);
            return count;
        };
        CURL* const to = handle.get();
        curl_easy_setopt(to, CURLOPT_URL, address.c_str());
        curl_easy_setopt(to, CURLOPT_PROTOCOLS_STR, "https");
        if (!socketFile.empty()) {
            // Nobody else can listen to it, and no proxy of an office or school stands in the way.
            curl_easy_setopt(to, CURLOPT_PROTOCOLS_STR, "http");
            curl_easy_setopt(to, CURLOPT_UNIX_SOCKET_PATH, socketFile.c_str());
            curl_easy_setopt(to, CURLOPT_PROXY, "");
        } else if (address.starts_with("https://127.0.0.1:") || address.starts_with("https://localhost:")) {
            // A proxy would look for the service on its own machine.
            curl_easy_setopt(to, CURLOPT_PROXY, "");
        }
        curl_easy_setopt(to, CURLOPT_POSTFIELDS, body.c_str());
        curl_easy_setopt(to, CURLOPT_POSTFIELDSIZE, static_cast<long>(body.size()));
        curl_easy_setopt(to, CURLOPT_WRITEFUNCTION, take);
        curl_easy_setopt(to, CURLOPT_WRITEDATA, this);
        curl_easy_setopt(to, CURLOPT_PRIVATE, this);
        curl_easy_setopt(to, CURLOPT_TIMEOUT, patience);
        curl_easy_setopt(to, CURLOPT_FAILONERROR, 1L);
        curl_easy_setopt(to, CURLOPT_NOSIGNAL, 1L);
        std::error_code error;
        if (std::filesystem::exists(myLine->certificate, error)) {
            // This one and no other: without the second line those of the machine would do as well.
            curl_easy_setopt(to, CURLOPT_CAINFO, myLine->certificate.c_str());
            curl_easy_setopt(to, CURLOPT_CAPATH, nullptr);
        }
        if (curl_multi_add_handle(myLine->all, to) != CURLM_OK)
            end(state::failed);
    }

    std::shared_ptr<line> myLine;
    std::string address;
    std::string body;
    companion_finder find_Companion;
    std::unique_ptr<CURL, release> handle;
    std::string reply;
    state now = state::waiting;
};

void web_client::line::move_On() {
    for (request* one : std::vector(early))
        one->look(false);
    int running = 0, left = 0;
    curl_multi_perform(all, &running);
    while (const CURLMsg* message = curl_multi_info_read(all, &left)) {
        if (message->msg != CURLMSG_DONE)
            continue;
        const CURLcode result = message->data.result;
        char* owner = nullptr;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &owner);
        request& asked = *reinterpret_cast<request*>(owner);
        if (result == CURLE_OK) {
            asked.end(web_request::state::answered);
            continue;
        }
        report_Once(std::string("a service did not answer: ") + curl_easy_strerror(result));
        // The player can help where the date of this machine is wrong, and the keeper where the certificate has ended.
        asked.answer(result == CURLE_PEER_FAILED_VERIFICATION ? "Result=Failure&Reason=unreached&Cause=certificate"
                                                              : "");
    }
}

web_client::web_client(std::filesystem::path certificate, companion_finder findCompanion)
    : myLine(std::make_shared<line>()), find_Companion(std::move(findCompanion)) {
    myLine->certificate = std::move(certificate);
    // A service that goes away in the middle of a request must not take the game with it.
    std::signal(SIGPIPE, SIG_IGN);
}

web_client::~web_client() = default;

std::shared_ptr<web_request> web_client::post(const std::string& address, const form& fields) {
    auto sent = std::make_shared<request>(myLine, address, fields, find_Companion);
    myLine->move_On();
    return sent;
}

bool web_client::is_Busy() const {
    return myLine->open > 0;
}

bool web_client::open_Page(const std::string& address) {
    // Only pages: an address from outside must not start a program.
    const bool isPage =
        address.starts_with("https://") || (address.starts_with("file://") && address.ends_with(".html"));
    return isPage && has_Opener() && SDL_OpenURL(address.c_str()) == 0;
}
