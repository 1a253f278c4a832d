#pragma once

#include <chrono>
#include <vector>

#include "platform/web/web_error.h"

// An XML element of a request or an answer, named without its prefix. It contains a text or other elements. An optional
// element may be missing, a repeated one is there several times.
//   SoapElement{u"Login"_s, {}, {{u"user"_s, name}, {u"password"_s, password}}}
struct SoapElement {
    QString Name;
    QString Text;
    std::vector<SoapElement> Children;
    std::vector<std::pair<QString, QString>> Attributes;  // in an answer without the namespace declarations

    // Returns the first child of that name, or an empty element.
    const SoapElement& Child(QStringView name) const;
    bool ToBool() const;
    qint64 ToInt() const;  // 0 for an empty text; raises EConvertError for one that is no number
};

// The call failed: there was no answer, or an HTTP error, or an answer that is no SOAP envelope.
EXCEPTION_CLASS(ESOAPHTTPException, EWebError);
// The call failed, and the service has certainly not received the request.
EXCEPTION_CLASS(ESOAPNotSent, ESOAPHTTPException);

// The service refused the request by a SOAP fault. The message is the text of that fault.
class ESoapFault : public EWebError {
public:
    explicit ESoapFault(const SoapElement& fault);
    QString ClassName() const override { return u"ESoapFault"_s; }

    QString Code;
    SoapElement Detail;
};

// Calls the operations of one SOAP service (SOAP 1.1, literal, over HTTP). It keeps no state between calls.
struct SoapClient {
    QString Address;
    QString Namespace;
    QString Action = u"{namespace}/{operation}"_s;  // SOAPAction; may lack these placeholders or be empty
    bool QualifiedParameters = true;                // if false, only the operation's element is in the namespace
    bool AsciiOnly = false;                         // writes other characters as character references
    QString UserName;                               // if not empty, basic authentication is used
    QString Password;
    std::chrono::milliseconds TimeLimit = std::chrono::seconds(60);

    // Calls the operation whose name `request` has, and returns the element in the body of the answer.
    SoapElement Call(const SoapElement& request) const;
};
