/*
 * Converts between Value and Python objects. to_python switches on the kind of the value.
 * from_python asks for known types first, then for the registered object forms, then for general
 * abilities such as being iterable, so the order of its tests decides what an object becomes. Both
 * call themselves for what lists and mappings contain, and both need the interpreter's lock.
 */
#include "python/border/values.h"

#include "python/border/enumerations.h"
#include "python/border/records.h"
#include "tarvik/base/errors.h"
#include "tarvik/base/text.h"
#include "tarvik/record/long_integer.h"

#include <datetime.h>
#include <unordered_map>

namespace tarvik::python {

namespace {

std::unordered_map<std::type_index, ObjectForm>& object_forms()
{
    static auto* forms = new std::unordered_map<std::type_index, ObjectForm>;
    return *forms;
}

// A named zone becomes a ZoneInfo, so that Python knows its changes of offset. UTC and a zero
// offset give timezone.utc, and an offset of 7200 seconds without a name gives a fixed +02:00.
py::object time_zone_object(const DateTime& time)
{
    if (!time.has_offset())
        return py::none();
    if (!time.zone().empty() && time.zone() != "UTC")
        return imported("zoneinfo", "ZoneInfo")(time.zone());
    if (time.utc_offset()->count() == 0)
        return imported("datetime", "timezone").attr("utc");
    return imported("datetime", "timezone")(imported("datetime", "timedelta")(0, time.utc_offset()->count()));
}

// Take 02:30 in Europe/Berlin on the night when summer time ends. Python first assumes the earlier
// one, at +02:00; if the time here says +01:00 the two differ, and fold=1 picks the later one.
py::object date_time_object(const DateTime& time)
{
    auto f = time.fields();
    py::object object = imported("datetime", "datetime")(f.year, f.month, f.day, f.hour, f.minute, f.second,
                                                         f.microsecond, time_zone_object(time));
    // The hour that comes twice in autumn: its offset tells here which one it is, in Python its fold.
    if (!time.zone().empty() && py::cast<Duration>(object.attr("utcoffset")()) != *time.utc_offset())
        return object.attr("replace")(py::arg("fold") = 1);
    return object;
}

Value date_time_value(py::handle object)
{
    DateTime::Fields fields{PyDateTime_GET_YEAR(object.ptr()),
                            PyDateTime_GET_MONTH(object.ptr()),
                            PyDateTime_GET_DAY(object.ptr()),
                            PyDateTime_DATE_GET_HOUR(object.ptr()),
                            PyDateTime_DATE_GET_MINUTE(object.ptr()),
                            PyDateTime_DATE_GET_SECOND(object.ptr()),
                            PyDateTime_DATE_GET_MICROSECOND(object.ptr())};
    py::object offset = object.attr("utcoffset")();
    if (offset.is_none())
        return DateTime(fields);
    // Python keeps the seconds of a timedelta positive and puts the sign into the days. An offset
    // of -5 hours is -1 day and 68400 seconds: -86400 + 68400 = -18000.
    auto seconds = std::chrono::seconds(PyDateTime_DELTA_GET_DAYS(offset.ptr()) * 86400 +
                                        PyDateTime_DELTA_GET_SECONDS(offset.ptr()));
    // A ZoneInfo has a key; for a tzinfo without one only the offset is kept.
    py::object zone = py::getattr(object.attr("tzinfo"), "key", py::none());
    return DateTime(fields, seconds, zone.is_none() ? "" : py::cast<std::string>(py::str(zone)));
}

Duration duration_of(py::handle delta)
{
    return std::chrono::hours(24) * PyDateTime_DELTA_GET_DAYS(delta.ptr()) +
           std::chrono::seconds(PyDateTime_DELTA_GET_SECONDS(delta.ptr())) +
           Duration(PyDateTime_DELTA_GET_MICROSECONDS(delta.ptr()));
}

std::string characters(PyObject* text)
{
    Py_ssize_t size = 0;
    // The characters belong to the Python string, so they are copied out.
    if (const char* start = PyUnicode_AsUTF8AndSize(text, &size))
        return {start, static_cast<std::size_t>(size)};
    PyErr_Clear(); // lone surrogates, as the file system's names may hold them
    // Each lone surrogate becomes a question mark here instead of failing the whole text.
    return py::reinterpret_steal<py::bytes>(PyUnicode_AsEncodedString(text, "utf-8", "replace"));
}

Value list_value(py::handle object)
{
    ValueList list;
    for (py::handle item : object)
        list.push_back(from_python(item));
    return list;
}

}

std::string text_of(py::handle object)
{
    return characters(py::str(object).ptr());
}

void register_object_form(std::type_index type, ObjectForm form)
{
    object_forms()[type] = std::move(form);
}

// Looks each name up once and keeps it. If the import fails, the entry stays empty and the next
// call tries again. The reference stays good, since later entries do not move it.
const py::object& imported(const char* module, const char* name)
{
    static auto* found = new std::unordered_map<std::string, py::object>; // the interpreter ends before it
    py::object& object = (*found)[std::string(module) + "." + name];
    if (!object)
        object = py::module_::import(module).attr(name);
    return object;
}

py::object to_python(const Value& value)
{
    switch (value.kind()) {
    case Value::Kind::null:
        return py::none();
    case Value::Kind::boolean:
        return py::bool_(value.as_bool());
    case Value::Kind::integer:
        return py::int_(value.as_integer());
    case Value::Kind::real:
        return py::float_(value.as_number());
    case Value::Kind::text:
        return py::str(value.as_text());
    case Value::Kind::bytes:
        return py::bytes(reinterpret_cast<const char*>(value.as_bytes().data()), value.as_bytes().size());
    case Value::Kind::secret:
        return py::cast(value.as_secret());
    case Value::Kind::time_zone:
        return imported("zoneinfo", "ZoneInfo")(value.get_if<TimeZone>()->name);
    case Value::Kind::date: {
        Date date = *value.get_if<Date>();
        return imported("datetime", "date")(date.year, date.month, date.day);
    }
    case Value::Kind::date_time:
        return date_time_object(*value.get_if<DateTime>());
    case Value::Kind::duration: {
        auto microseconds = value.get_if<Duration>()->count();
        return imported("datetime", "timedelta")(0, 0, microseconds);
    }
    case Value::Kind::decimal: {
        const Decimal& number = *value.get_if<Decimal>();
        // from_python stores an int too large for long long as a Decimal; this test lets such a
        // number become an int again.
        const bool is_whole = is_long_integer(number);
        return (is_whole ? imported("builtins", "int") : imported("decimal", "Decimal"))(number.text());
    }
    case Value::Kind::list: {
        py::list list(value.as_list().size());
        for (std::size_t i = 0; i < value.as_list().size(); ++i)
            list[i] = to_python(value.as_list()[i]);
        return list;
    }
    case Value::Kind::map: {
        py::dict map;
        // Keys are converted like values, so a key that Python cannot hash, such as a list, raises
        // a TypeError.
        for (const auto& [key, item] : value.as_map())
            map[to_python(key)] = to_python(item);
        return map;
    }
    case Value::Kind::record:
        return record_object(*value.get_if<AnyRecord>());
    case Value::Kind::member:
        return member_object(*value.get_if<AnyMember>());
    case Value::Kind::opaque: {
        auto* opaque = value.get_if<Opaque>();
        // An opaque type that nobody registered falls out of the switch to the error at the end.
        auto form = object_forms().find(std::type_index(*opaque->type));
        if (form != object_forms().end())
            return form->second.to(*opaque);
    }
    }
    throw TypeError("This object has no form in Python.");
}

Value from_python(py::handle object)
{
    // The pointer belongs to this source file alone, and the checks for dates below read through
    // it, so it has to be filled first.
    if (!PyDateTimeAPI)
        PyDateTime_IMPORT;
    PyObject* o = object.ptr();
    if (object.is_none())
        return {};
    // In Python bool derives from int, so it has to be asked for before the integers.
    if (PyBool_Check(o))
        return Value(o == Py_True);
    // A member of an enumeration may also be a str or an int, and would lose its identity in the
    // tests below.
    if (auto member = member_value(object))
        return *member;
    if (PyUnicode_Check(o))
        return Value(characters(o));
    if (PyLong_Check(o)) {
        int overflow = 0;
        long long number = PyLong_AsLongLongAndOverflow(o, &overflow);
        // A number such as 2**63 no longer fits; its digits are carried over as a Decimal, so none
        // are lost.
        return overflow == 0 ? Value(number) : Value(Decimal(py::cast<std::string>(py::str(object))));
    }
    if (PyFloat_Check(o))
        return Value(PyFloat_AS_DOUBLE(o));
    if (const AnyRecord* record = record_in(object))
        return Value(*record);
    // Tuples and sets become lists as well, so the way back gives a list.
    if (PyList_Check(o) || PyTuple_Check(o) || PyAnySet_Check(o))
        return list_value(object);
    if (PyDict_Check(o)) {
        std::vector<ValueEntry> entries;
        for (auto [key, item] : py::reinterpret_borrow<py::dict>(object))
            entries.emplace_back(from_python(key), from_python(item));
        return ValueMap(std::move(entries));
    }
    if (PyBytes_Check(o) || PyByteArray_Check(o)) {
        auto content = as_bytes(py::cast<std::string_view>(object));
        return Bytes(content.begin(), content.end());
    }
    // Every datetime is also a date; asked for later, it would lose its time of day.
    if (PyDateTime_Check(o))
        return date_time_value(object);
    if (PyDate_Check(o))
        return Date{PyDateTime_GET_YEAR(o), PyDateTime_GET_MONTH(o), PyDateTime_GET_DAY(o)};
    if (PyDelta_Check(o))
        return duration_of(object);
    if (py::isinstance<Secret>(object))
        return Value(py::cast<const Secret&>(object));
    if (py::isinstance(object, imported("decimal", "Decimal")))
        return Decimal(py::cast<std::string>(py::str(object)));
    if (py::isinstance(object, imported("zoneinfo", "ZoneInfo")))
        return TimeZone{py::cast<std::string>(py::str(object.attr("key")))};
    if (py::hasattr(object, "__fspath__"))
        return Value(py::cast<std::string>(py::str(object.attr("__fspath__")())));
    Value value;
    // The map has no fixed order, so two forms should not accept the same object.
    for (const auto& [type, form] : object_forms())
        if (form.from(object, value))
            return value;
    // Has to come before the test for iterables, since iterating over a mapping gives only its
    // keys.
    if (py::isinstance(object, imported("collections.abc", "Mapping")))
        return from_python(py::dict(py::reinterpret_borrow<py::object>(object)));
    if (py::hasattr(object, "columns")) // iterating gives only their names
        throw TypeError("A table cannot be used here. Take its rows: table.values.tolist()");
    if (py::isinstance<py::iterable>(object))
        return list_value(object);
    // Comes before __float__, which numpy's integers have too: as floats, large ones would lose
    // digits.
    if (py::hasattr(object, "__index__"))
        return from_python(object.attr("__index__")()); // integers of numpy
    if (py::hasattr(object, "__float__"))
        return from_python(object.attr("__float__")());
    throw TypeError("A value of type " + std::string(Py_TYPE(o)->tp_name) + " cannot be used here.");
}

}
