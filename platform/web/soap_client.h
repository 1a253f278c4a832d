#pragma once

#include <chrono>
#include <vector>

#include "platform/web/web_error.h"

// An element of a request or an answer, by its name without a prefix: a text, or other elements. What is optional is
// left out, what repeats is there several times.
//   SoapElement{u"Login"_s, {}, {{u"user"_s, name}, {u"password"_s, password}}}
struct SoapElement {
    QString Name;
    QString Text;
    std::vector<SoapElement> Children;
    std::vector<std::pair<QString, QString>> Attributes;  // of an answer, without those that declare namespaces

    // The first of that name; an empty one when there is none.
    const SoapElement& Child(QStringView name) const;
    bool ToBool() const;
    qint64 ToInt() const;  // 0 for an empty one; raises EConvertError
};

// No answer came, or something that is no envelope.
EXCEPTION_CLASS(ESOAPHTTPException, EWebError);
// And the service has certainly not got the request.
EXCEPTION_CLASS(ESOAPNotSent, ESOAPHTTPException);

// The service answered that it won't. The message is its own text.
class ESoapFault : public EWebError {
public:
    explicit ESoapFault(const SoapElement& fault);
    QString ClassName() const override { return u"ESoapFault"_s; }

    QString Code;
    SoapElement Detail;
};

// Calls the operations of one service: SOAP 1.1, literal, over HTTP. It keeps nothing between calls.
struct SoapClient {
    QString Address;
    QString Namespace;
    QString Action = u"{namespace}/{operation}"_s;  // may be without either, or empty
    bool QualifiedParameters = true;                // else only the operation's own element is in the namespace
    bool AsciiOnly = false;                         // other letters go as character references
    QString UserName;                               // basic authentication when there is one
    QString Password;
    std::chrono::milliseconds TimeLimit = std::chrono::seconds(60);

    // The request is named after its operation. Gives the element in the body of the answer.
    SoapElement Call(const SoapElement& request) const;
};
