#pragma once

#include "local_cloud/invoices/phrases.h"

#include <string>

// What tells on an invoice who somebody is, and where he lives.
namespace tarvik::local_cloud {

bool has_legal_form(const std::string& text); // "Muster GmbH & Co. KG", "Novak, s.r.o."
std::string without_legal_form(const std::string& name);
bool begins_with_legal_form(const std::string& text);
std::string with_whole_legal_form(const std::string& name); // "Novak s.r.0." was misread
bool names_trade_alone(const std::string& text);            // with a legal form: a name stands above it
bool is_somebody(const std::string& text); // with a title, trade or office: "Bäckerei Muster", "Mag. Muster"
bool is_bank(const std::string& text);

bool is_name(const Phrase& phrase);            // may be one
bool is_title(const Phrase& phrase);           // "Rechnung Nr. 4711"
bool is_description(const std::string& text);  // "Meisterbetrieb der Innung", "Feed - Fencing - Fuel"
bool is_beside_party(const std::string& text); // who works for one or owns it
bool is_salutation(const std::string& text);   // "An die", "Herrn"
bool is_closing(const std::string& text);      // "Mit freundlichen Grüßen"
bool begins_with_salutation(const std::string& text);
bool is_attention(const std::string& text);  // "z. Hd. Herrn Muster", "Frau Muster"
bool tells_contact(const std::string& text); // as only the sender's own details do

bool is_street(const std::string& text);
bool is_american_town(const std::string& text); // "Portland, OR 97205"
bool is_town(const std::string& text);          // with its postal code

Area united(const Area& a, const Area& b);
Phrase joined(Phrase upper, const Phrase& lower);
int letter_height(const Phrase& phrase); // which may have several rows

// Without what stands before and behind it: "Firma Muster GmbH. Sitz: Kiel" names "Muster GmbH".
Phrase name_in(Phrase phrase);

// Small letters and digits alone, without accents, to compare names.
std::string name_key(const std::string& text);

}
