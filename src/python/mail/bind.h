/*
 * Lets bound mail functions take the loose forms that scripts use, such as a plain str for a
 * folder or a mail. Type casters turn them into runtime types while pybind11 loads the arguments.
 * A source file that binds such a function must include this header, or pybind11 would look for a
 * bound class instead.
 */
#pragma once

#include "python/border/bind.h"
#include "python/border/scripts.h"
#include "python/border/sequence.h"

#include "tarvik/mail/email_client.h"
#include "tarvik/mail/extractor.h"

namespace pybind11::detail {

// What scripts may give in several forms goes through the record layer, which knows them.
template <class T>
struct codec_caster
{
    PYBIND11_TYPE_CASTER(T, const_name("object"));

    bool load(handle source, bool)
    {
        // The first problem is thrown instead of returning false, so the script reads what was
        // wrong, and pybind11 tries no further overload.
        tarvik::Problems problems;
        tarvik::codec<T>().read(tarvik::python::from_python(source), static_cast<void*>(&value), problems);
        if (!problems.empty())
            throw tarvik::TypeError(problems.take().front().message);
        return true;
    }
};
template <>
struct type_caster<tarvik::Mailboxes> : codec_caster<tarvik::Mailboxes>
{
};
template <>
struct type_caster<tarvik::AttachmentSource> : codec_caster<tarvik::AttachmentSource>
{
};

template <>
struct type_caster<tarvik::FolderPath>
{
    PYBIND11_TYPE_CASTER(tarvik::FolderPath, const_name("Union[str, IMAPPath]"));

    bool load(handle source, bool)
    {
        // None and other types are refused here; a function that allows None takes an optional.
        if (isinstance<tarvik::IMAPPath>(source))
            value = pybind11::cast<const tarvik::IMAPPath&>(source);
        else if (isinstance<str>(source))
            value = pybind11::cast<std::string>(source);
        else
            return false;
        return true;
    }
    static handle cast(const tarvik::FolderPath& path, return_value_policy, handle)
    {
        // A path goes back to Python as text, even if it came in as an IMAPPath.
        return str(path.text()).release();
    }
};

template <>
struct type_caster<tarvik::MailReference>
{
    PYBIND11_TYPE_CASTER(tarvik::MailReference, const_name("Union[IMAPMessage, str]"));

    bool load(handle source, bool convert)
    {
        // The caster holds the loaded message, so it must live until value has been made from it.
        make_caster<tarvik::IMAPMessage> message;
        if (isinstance<str>(source))
            value = tarvik::MailReference(pybind11::cast<std::string>(source));
        else if (message.load(source, convert))
            value = tarvik::MailReference(cast_op<const tarvik::IMAPMessage&>(message));
        else
            return false;
        return true;
    }
};

}

namespace tarvik::python {

// Older scripts give some fields by names that begin with "_".
void accept_underscored_names(const py::object& type);

void bind_mail_records(py::module_& module);
void bind_mail_clients(py::module_& module);
void bind_email_client(py::module_& module);
void bind_extractor(py::module_& module);
void bind_mail_actions(py::module_& module);

}
