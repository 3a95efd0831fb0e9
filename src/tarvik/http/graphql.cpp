#include "tarvik/http/graphql.h"

#include "tarvik/http/errors.h"
#include "tarvik/record/json.h"

namespace tarvik {

Value execute_graphql_query(const std::string& endpoint, const std::string& query)
{
    const HttpResponse response = HttpClient().send({.method = "POST",
                                                     .url = endpoint,
                                                     .headers = {{"Content-Type", "application/json"}},
                                                     .body = to_json(ValueMap{{"query", query}})});
    if (!response.ok())
        throw HttpStatusError(response);
    const Value answer = response.json();
    if (!answer["errors"].is_null())
        throw RuntimeError("The server refuses the query: " + to_json(answer["errors"]));
    return answer["data"];
}

}
