/*
 * Replaces the program's host with one that collects warnings in a list. At the end a plain Host
 * is set, not the one that was there before, so nested scopes don't restore each other.
 */
#pragma once

#include "tarvik/base/host.h"

#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace tarvik {

// Keeps the warnings of its scope in place of printing them.
class RecordedWarnings
{
public:
    RecordedWarnings()
    {
        auto host = std::make_unique<Recorder>();
        // The host is given away in the next step, so the list is shared to stay within reach.
        texts_ = host->texts;
        set_host(std::move(host));
    }
    ~RecordedWarnings() { set_host(std::make_unique<Host>()); }
    RecordedWarnings(const RecordedWarnings&) = delete;
    RecordedWarnings& operator=(const RecordedWarnings&) = delete;

    // Empties the list in place, so the recorder goes on filling the same one and the next call
    // gives only newer warnings.
    std::vector<std::string> take() { return std::exchange(*texts_, {}); }

private:
    struct Recorder : Host
    {
        void warn(WarningKind, const std::string& message) const override { texts->push_back(message); }
        std::shared_ptr<std::vector<std::string>> texts = std::make_shared<std::vector<std::string>>();
    };

    std::shared_ptr<std::vector<std::string>> texts_;
};

}
