/*
 * Produces an endless, repeatable series of broken variants of one good JSON answer. Each call to
 * next() parses the good text afresh, damages the tree in one to three random places and writes it
 * out again, so damage does not pile up from call to call. The random generator is the one thing
 * that moves on between calls.
 */
#pragma once

#include "tarvik/record/json.h"

#include <random>

namespace tarvik::editor {

// Answers as a server gives them on a bad day. In a good one, something is gone, of another kind, or there
// twice; or only half of the text arrives.
class DamagedAnswers
{
public:
    explicit DamagedAnswers(std::string good) : good_(std::move(good)) {}

    std::string next()
    {
        Value answer = parse_json(good_);
        for (auto times = 1 + random_() % 3; times > 0; --times)
            damage(answer);
        std::string text = to_json(answer);
        // About one text in 16 is cut at a random length, from nothing up to the whole text.
        if (random_() % 16 == 0)
            text.resize(random_() % (text.size() + 1));
        return text;
    }

private:
    static void collect(Value& place, std::vector<Value*>& all)
    {
        all.push_back(&place);
        if (place.is_list())
            for (Value& item : place.as_list())
                collect(item, all);
        if (place.is_map())
            for (auto& [name, value] : place.as_map())
                collect(value, all);
    }

    void damage(Value& answer)
    {
        // Collected anew for each round, since the pointers lead into the tree and a change may
        // leave some of them dangling. The root is included, so there is at least one place to
        // pick.
        std::vector<Value*> places;
        collect(answer, places);
        Value& place = *places[random_() % places.size()];
        // A filled list gets a copy of its first item at the end and a filled map loses its first
        // entry. Empty ones and plain values are replaced.
        if (place.is_list() && place.truth())
            place.as_list().push_back(Value(place.as_list().front()));
        else if (place.is_map() && place.truth())
            place.as_map().erase(std::string(place.as_map().begin()->first.as_text()));
        else
            place = other();
    }

    Value other()
    {
        const Value some[]{nullptr,
                           "",
                           "1",
                           ":1",
                           "1:",
                           "2:if",
                           "9",
                           "root",
                           "********",
                           "ActionBlock",
                           true,
                           -1,
                           1e300,
                           "lambda: 0",
                           std::string(5000, 'x'),
                           ValueMap(),
                           ValueList(),
                           ValueList{"1"},
                           ValueMap{{"$ref", "a"}},
                           ValueMap{{"name", "total"}, {"path", "["}}};
        return some[random_() % std::size(some)];
    }

    const std::string good_;
    // The fixed seed gives the same series in every run, so a failure can be repeated.
    std::mt19937 random_{7};
};

}
