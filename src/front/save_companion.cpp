/*
 * Runs the save service as a child process and connects the game's web client with it, or with a
 * service named in the settings. The web client's callback calls wake, which starts the child if
 * none is alive, and then find, which reads the one line that the child writes to its output.
 * process, the two pipes, place and said belong to one run of the child; end resets them together,
 * so it has to come before each new start.
 */
#include "front/save_companion.h"

#include "front/web.h"
#include "platform/report.h"
#include "shell/addresses.h"

#include <array>
#include <cerrno>
#include <csignal>
#include <utility>

#include <fcntl.h>
#include <poll.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

save_companion::save_companion(std::filesystem::path savesIn) : folder(std::move(savesIn)) {}

void save_companion::start() {
    std::error_code error;
    const std::string program =
        (std::filesystem::read_symlink("/proc/self/exe", error).parent_path() / "kova3_save_service").string();
    std::array<int, 2> in{-1, -1};
    std::array<int, 2> out{-1, -1};
    // Both pipes close on exec, so no other child can hold them open. The copies that dup2 makes
    // as standard input and output lose that flag and reach the service.
    const bool isConnected = pipe2(in.data(), O_CLOEXEC) == 0 && pipe2(out.data(), O_CLOEXEC) == 0;
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_adddup2(&files, in[0], STDIN_FILENO);
    posix_spawn_file_actions_adddup2(&files, out[1], STDOUT_FILENO);
    // In a group of its own: what a terminal tells the game must not end the service before the last save.
    posix_spawnattr_t manner;
    posix_spawnattr_init(&manner);
    posix_spawnattr_setflags(&manner, POSIX_SPAWN_SETPGROUP);
    posix_spawnattr_setpgroup(&manner, 0);
    std::string name = program, data = "--data", where = folder.string(), companion = "--companion", anew = "--anew";
    const std::array<char*, 6> words{
        name.data(), data.data(), where.data(), companion.data(), isAnew ? anew.data() : nullptr, nullptr};
    // Used up by one start, so that a later restart keeps the saves.
    isAnew = false;
    if (!isConnected || posix_spawn(&process, program.c_str(), &files, &manner, words.data(), environ) != 0)
        process = 0;
    posix_spawnattr_destroy(&manner);
    posix_spawn_file_actions_destroy(&files);
    close(in[0]);
    // If the game kept this side open, read would never report the end of the output after the
    // service has died.
    close(out[1]);
    input = in[1];
    output = out[0];
    fcntl(output, F_SETFL, O_NONBLOCK);
}

void save_companion::kill() {
    // With 0 the signal would go to the game's own process group.
    if (process > 0)
        ::kill(process, SIGKILL);
    end();
}

void save_companion::end() {
    // Closing comes before waiting: the service ends when its input does, and waitpid would
    // otherwise block for good. The -1 left behind lets end run again without closing a descriptor
    // that has since been given to something else.
    for (int* const one : {&input, &output, &place})
        close(std::exchange(*one, -1));
    if (process > 0)
        waitpid(process, nullptr, 0);
    process = 0;
    said.clear();
}

save_companion::~save_companion() {
    end();
}

void save_companion::wake() {
    // Looked at without reaping it: that is for the end.
    siginfo_t state{};
    // With WNOHANG, waitid also returns 0 when nothing has ended and then leaves si_pid at 0,
    // hence the comparison.
    const bool hasDied = process > 0 &&
                         waitid(P_PID, static_cast<id_t>(process), &state, WEXITED | WNOHANG | WNOWAIT) == 0 &&
                         state.si_pid == process;
    if (process > 0 && !hasDied)
        return;
    // One that did not start has left its pipes.
    end();
    start();
}

void save_companion::begin_Anew() {
    end();
    isAnew = true;
}

std::optional<std::string> save_companion::find() {
    std::array<char, 256> letters{};
    ssize_t count = -1;
    // Stops at a whole line or when nothing more is there. The line stays in said, so later calls
    // give the same answer without reading.
    while (said.find('\n') == std::string::npos && (count = read(output, letters.data(), letters.size())) > 0)
        said.append(letters.data(), static_cast<std::size_t>(count));
    if (const auto end = said.find('\n'); end != std::string::npos) {
        const std::string line = said.substr(0, end);
        if (line.find('=') != std::string::npos)
            return line;
        if (place < 0)
            place = open(folder.c_str(), O_PATH | O_CLOEXEC);
        // A whole name stays as it is.
        return std::filesystem::path("/proc/self/fd") / std::to_string(place) / line;
    }
    // Still coming means a living process and a read that only found nothing yet. A count of 0 is
    // the end of the output and gives the empty text.
    const bool isComing = process > 0 && count < 0 && (errno == EAGAIN || errno == EINTR);
    return isComing ? std::nullopt : std::optional<std::string>("");
}

namespace {
std::string read_Text(const char* key) {
    return get_Services().settings->find<std::string>(key).value_or("");
}
} // namespace

bool is_Service_Chosen() {
    return !read_Text("Service").empty();
}

void read_Addresses() {
    web_addresses& all = get_Addresses();
    const std::pair<const char*, std::string*> settings[] = {
        {"GiftService", &all.giftService}, {"CommunityPage", &all.communityPage},     {"EditionPage", &all.editionPage},
        {"GiftPage", &all.giftPage},       {"PasswordPage", &all.forgotPasswordPage},
    };
    // An empty or missing setting leaves the address as it was.
    for (const auto& [key, address] : settings) {
        if (const std::string chosen = read_Text(key); !chosen.empty())
            *address = chosen;
    }
}

void connect_Saves(const std::filesystem::path& folder, const std::weak_ptr<save_companion>& companion) {
    services& machine = get_Services();
    if (is_Service_Chosen()) {
        machine.web = std::make_shared<web_client>(read_Text("ServiceCertificate"));
        // However it is written there, a service elsewhere is asked in no other way.
        const std::string where = read_Text("Service");
        // Whatever stands before the first double slash is dropped; a name without one is taken
        // whole.
        const auto before = where.find("//");
        set_Service("https://" + where.substr(before == std::string::npos ? 0 : before + 2));
        return;
    }
    // The callback holds the companion weakly, so the web client does not keep it alive. No value
    // means that it is still getting ready and is not reported.
    machine.web = std::make_shared<web_client>("", [companion](bool isNew) {
        const std::shared_ptr<save_companion> beside = companion.lock();
        if (beside && isNew)
            beside->wake();
        const std::optional<std::string> found = beside ? beside->find() : "";
        if (beside && found && found->empty())
            report_Once("the save service of this machine does not start: nothing can be saved");
        return found;
    });
    machine.put_Saves_Aside = [companion] {
        if (const auto beside = companion.lock())
            beside->begin_Anew();
    };
    set_Service(std::string(web_client::companion));
    get_Addresses().home = folder.string();
}
