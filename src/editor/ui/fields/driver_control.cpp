/*
 * Offers the drivers that the ODBC driver manager lists, read once when the control is made.
 * Writing a name that isn't among them selects it in the box first and throws ValueError
 * afterwards, so the user gets the message and a later read still returns the name.
 */
#include "editor/core/texts/translation.h"
#include "editor/ui/fields/choice_box.h"
#include "editor/ui/fields/control.h"
#include "tarvik/base/errors.h"

#include <sql.h>
#include <sqlext.h>

#include <string>
#include <vector>

namespace tarvik::editor {

namespace {

// As the driver manager lists them, which blocks use through Python.
std::vector<std::string> odbc_drivers()
{
    std::vector<std::string> drivers;
    SQLHENV manager = SQL_NULL_HENV;
    // Without an environment there is nothing to list and no handle to free, and the box stays
    // empty.
    if (!SQL_SUCCEEDED(SQLAllocHandle(SQL_HANDLE_ENV, SQL_NULL_HANDLE, &manager)))
        return drivers;
    // The driver manager refuses to list drivers before the version is declared.
    SQLSetEnvAttr(manager, SQL_ATTR_ODBC_VERSION, reinterpret_cast<SQLPOINTER>(SQL_OV_ODBC3), 0);
    SQLCHAR name[500];
    // The first call starts at the head of the list, and the one after the last driver returns
    // SQL_NO_DATA, which ends the loop just as an error does.
    while (
        SQL_SUCCEEDED(SQLDrivers(manager, SQL_FETCH_NEXT, name, sizeof name, nullptr, nullptr, 0, nullptr)))
        drivers.emplace_back(reinterpret_cast<const char*>(name));
    SQLFreeHandle(SQL_HANDLE_ENV, manager);
    return drivers;
}

}

// The ODBC drivers of this machine. Projects from others may name one that is missing here.
Control driver_control(const Parameter&, ParameterWidgetContext&)
{
    auto* box = new ChoiceBox;
    for (const std::string& driver : odbc_drivers())
        if (driver != "SQL Server") // too old for what the block needs
            box->add(QString::fromStdString(driver), driver);
    box->setToolTip(T("SQLDriverWidget",
                      "Database not showing up? Install ODBC Driver for the database you want to use."));
    return {.widget = box,
            .read = [=] { return box->content(); },
            .write =
                [=](const Value& value) {
                    box->select(value);
                    if (!box->is_offered(value))
                        throw ValueError(fill(T("SQLDriverWidget",
                                                "Invalid driver {}. Install it here, or choose another one."),
                                              {value})
                                             .toStdString());
                }};
}

}
