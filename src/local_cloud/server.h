#pragma once

#include "http_server/limited_server.h"
#include "local_cloud/accounts.h"
#include "local_cloud/detection.h"
#include "local_cloud/invoices.h"
#include "local_cloud/script.h"

namespace tarvik::local_cloud {

struct Answer
{
    int status = 200;
    std::string body; // JSON
    httplib::Headers headers;
};

// Speaks the cloud API on a port of this machine that no other machine reaches.
class Server
{
public:
    // `scripted` opens the paths below /control, with which tests lay answers ready and read the requests.
    Server(Configuration configuration, bool scripted);

    int bind(int port); // 0 = a free one; gives the port. Throws ConnectionError when it is taken.
    void run();         // until the process ends

private:
    using Handler = Answer (Server::*)(const httplib::Request&);

    Answer answer(const httplib::Request& request);
    Answer answer_for_account(const httplib::Request& request, Handler handler);
    std::optional<Answer> control(const httplib::Request& request);
    std::optional<Answer> scripted_answer(const httplib::Request& request);

    Answer sign_in(const httplib::Request& request);
    Answer profile(const httplib::Request& request);
    Answer keep_metrics(const httplib::Request& request);
    Answer kept_metrics(const httplib::Request& request);
    Answer detect(const httplib::Request& request);
    Answer icon_categories(const httplib::Request& request);
    Answer invoice(const httplib::Request& request);

    LimitedServer http_;
    const Invoices invoices_;
    Accounts accounts_;
    Detection detection_;
    const bool scripted_;
    Script script_;
    std::mutex metrics_mutex_;
    ValueList metrics_;
};

}
