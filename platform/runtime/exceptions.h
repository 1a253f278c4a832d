#pragma once

#include <exception>

#include "platform/runtime/text.h"

// The base class of the program's errors. Each has a text for the clerk and a class name that callers can compare.
class Exception : public std::exception {
public:
    explicit Exception(QString message, int helpContext = 0);

    virtual QString ClassName() const { return u"Exception"_s; }
    const QString& Message() const { return message_; }
    void SetMessage(QString message);
    int HelpContext() const { return helpContext_; }

    const char* what() const noexcept override { return utf8_.constData(); }

private:
    QString message_;
    QByteArray utf8_;
    int helpContext_;
};

// Declares an exception class whose ClassName() is its own name.
#define EXCEPTION_CLASS(Name, Base)                                  \
    class Name : public Base {                                       \
    public:                                                          \
        using Base::Base;                                            \
        QString ClassName() const override { return u## #Name##_s; } \
    }

// Ends the running operation without a word to the user.
class EAbort : public Exception {
public:
    EAbort() : Exception(u"Operation aborted"_s) {}
    using Exception::Exception;
    QString ClassName() const override { return u"EAbort"_s; }
};
[[noreturn]] void Abort();

EXCEPTION_CLASS(EConvertError, Exception);
EXCEPTION_CLASS(EVariantError, Exception);
EXCEPTION_CLASS(EListError, Exception);
EXCEPTION_CLASS(EMathError, Exception);
EXCEPTION_CLASS(EZeroDivide, EMathError);
EXCEPTION_CLASS(EPropertyError, Exception);
EXCEPTION_CLASS(ERangeError, Exception);
EXCEPTION_CLASS(EClassNotFound, Exception);
EXCEPTION_CLASS(EComponentError, Exception);
EXCEPTION_CLASS(EDatabaseError, Exception);
EXCEPTION_CLASS(EStreamError, Exception);
EXCEPTION_CLASS(EOSError, Exception);
