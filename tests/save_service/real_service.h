#pragma once

#include "platform/services.h"
#include "platform/web_form.h"

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <optional>
#include <stdexcept>
#include <string>

#include <httplib.h>

/// A folder that ends with the test.
struct fresh_folder {
    fresh_folder() {
        std::string name = (std::filesystem::temp_directory_path() / "kova3-saves-XXXXXX").string();
        path = mkdtemp(name.data());
    }
    ~fresh_folder() { std::filesystem::remove_all(path); }
    fresh_folder(const fresh_folder&) = delete;
    fresh_folder& operator=(const fresh_folder&) = delete;

    std::filesystem::path path;
};

/// The program that keeps the saves, as its keeper runs it, with a folder of its own.
class real_service {
public:
    real_service() {
        std::signal(SIGPIPE, SIG_IGN);
        start();
    }
    ~real_service() { end(SIGTERM); }
    real_service(const real_service&) = delete;
    real_service& operator=(const real_service&) = delete;

    void start() {
        const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "kova3_save_service";
        // The shell says its number and becomes the service, which ends with the test.
        const std::string command =
            "echo $$; exec setpriv --pdeathsig KILL " + program.string() + " --data " + folder.path.string();
        output = popen(command.c_str(), "re");
        if (std::fscanf(output, "%d https://127.0.0.1:%d", &process, &port) != 2)
            throw std::runtime_error("the service does not start");
    }
    void end(int signal) {
        ::kill(process, signal);
        pclose(output);
    }
    void restart() {
        end(SIGTERM);
        start();
    }

    std::filesystem::path get_Certificate() const { return folder.path / "service.pem"; }
    int get_Port() const { return port; }

private:
    fresh_folder folder;
    std::FILE* output = nullptr;
    pid_t process = 0;
    int port = 0;
};

/// Somebody with an account who asks the service what a game asks.
class visitor {
public:
    explicit visitor(std::string email, std::string password = "sweets & more")
        : myEmail(std::move(email)), myPass(std::move(password)) {}
    virtual ~visitor() = default;

    /// The answer, or nothing when none came.
    std::optional<form_values> ask(const std::string& action, const network::form& further = {}) {
        std::string body = "Action=" + action + "&Email=" + write_Form_Value(myEmail) +
                           "&Pass=" + write_Form_Value(myPass) + "&ver=60";
        for (const auto& [key, value] : further)
            body += "&" + key + "=" + write_Form_Value(value);
        form_values values;
        return read_Form(send(action == "daily" || action == "weekly", body), values) ? std::optional(values)
                                                                                      : std::nullopt;
    }
    std::string ask_Reason(const std::string& action, const network::form& further = {}) {
        const auto reply = ask(action, further);
        return !reply ? "no answer" : reply->count("Reason") ? reply->at("Reason") : reply->at("Result");
    }

    std::string myEmail;
    std::string myPass;

protected:
    virtual std::string send(bool isGift, const std::string& body) = 0;
};

/// One who comes over the network.
class player : public visitor {
public:
    player(const real_service& service, std::string email) : visitor(std::move(email)) { connect(service); }

    void connect(const real_service& service) {
        line = std::make_unique<httplib::SSLClient>("127.0.0.1", service.get_Port());
        line->set_ca_cert_path(service.get_Certificate().c_str());
        line->enable_server_certificate_verification(true);
        line->set_keep_alive(true);
        line->set_tcp_nodelay(true);
        // A machine that does much else may take its time.
        line->set_read_timeout(60);
        line->set_write_timeout(60);
    }

protected:
    std::string send(bool isGift, const std::string& body) override {
        const auto post = [&] {
            return line->Post(isGift ? "/kova3/swf/mystery.php?Date=1" : "/kova3/swf/save.php?Date=1", body,
                              "application/x-www-form-urlencoded");
        };
        auto reply = post();
        if (!reply) {
            // The service closes quiet lines. The game comes back on a new one, and so does this player.
            line->stop();
            reply = post();
        }
        return reply && reply->status == 200 ? reply->body : "";
    }

private:
    std::unique_ptr<httplib::SSLClient> line;
};
