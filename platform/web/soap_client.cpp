/*
 * Calls an operation of a SOAP service and returns its answer as a tree of SoapElement. Call lets
 * Post build and send the envelope, then ParseBody converts the answer to UTF-8, parses it and
 * copies the tree. The exception tells the caller what is known about the operation: ESOAPNotSent
 * means that it wasn't done, a plain ESOAPHTTPException leaves this open, and ESoapFault carries
 * the service's own refusal.
 */
#include "platform/web/soap_client.h"

#include <QStringDecoder>
#include <optional>
#include <pugixml.hpp>
#include <sstream>

#include "platform/runtime/code_page.h"
#include "platform/web/http_client.h"

namespace {

constexpr const char* EnvelopeNamespace = "http://schemas.xmlsoap.org/soap/envelope/";
constexpr int MaxElementDepth = 100;
constexpr int Unauthorized = 401;  // the server refused the login, so the service didn't get the request

// --- Requests ---

// Replaces control characters that XML cannot contain by blanks.
QByteArray XmlText(QString text) {
    for (QChar& c : text)
        if (c < u' ' && c != u'\t' && c != u'\n' && c != u'\r') c = u' ';
    return text.toUtf8();
}

pugi::xml_node AppendElement(pugi::xml_node parent, const SoapElement& element, const QString& prefix = {}) {
    pugi::xml_node node = parent.append_child((prefix + element.Name).toUtf8().constData());
    for (const auto& [name, value] : element.Attributes)
        node.append_attribute(name.toUtf8().constData()) = XmlText(value).constData();
    if (!element.Text.isEmpty()) node.text() = XmlText(element.Text).constData();
    // The prefix isn't passed on, so only the outermost element gets it.
    for (const SoapElement& child : element.Children) AppendElement(node, child);
    return node;
}

// Works on the finished XML, turning "ş" into "&#351;". References aren't allowed in names, so the
// names of elements and attributes must be ASCII when AsciiOnly is set.
QByteArray WithCharacterReferences(const QByteArray& utf8) {
    QByteArray ascii;
    // UCS-4 joins surrogate pairs, so that such a character gets one reference instead of two
    // invalid ones.
    for (const char32_t c : QString::fromUtf8(utf8).toUcs4())
        ascii += c < 0x80 ? QByteArray(1, char(c)) : "&#" + QByteArray::number(c) + ';';
    return ascii;
}

// Used for both the XML declaration and the Content-Type, which must agree.
const char* EncodingOf(const SoapClient& client) { return client.AsciiOnly ? "us-ascii" : "utf-8"; }

QByteArray BuildEnvelope(const SoapClient& client, const SoapElement& request) {
    pugi::xml_document document;
    pugi::xml_node declaration = document.append_child(pugi::node_declaration);
    declaration.append_attribute("version") = "1.0";
    declaration.append_attribute("encoding") = EncodingOf(client);
    pugi::xml_node envelope = document.append_child("soap:Envelope");
    envelope.append_attribute("xmlns:soap") = EnvelopeNamespace;
    // Qualified: <Login xmlns="..."><user>, where the children inherit the namespace. Otherwise:
    // <ns:Login xmlns:ns="...">, whose children are in none.
    AppendElement(envelope.append_child("soap:Body"), request, client.QualifiedParameters ? QString() : u"ns:"_s)
        .append_attribute(client.QualifiedParameters ? "xmlns" : "xmlns:ns") = client.Namespace.toUtf8().constData();

    std::ostringstream text;
    // The raw format adds no indentation, which a service could take for text.
    document.save(text, "", pugi::format_raw, pugi::encoding_utf8);
    const QByteArray utf8 = QByteArray::fromStdString(text.str());
    return client.AsciiOnly ? WithCharacterReferences(utf8) : utf8;
}

HttpResponse Post(const SoapClient& client, const SoapElement& request) {
    QString action = client.Action;
    // The default action with the namespace "urn:x" and the request "Login" gives "urn:x/Login".
    action.replace(u"{namespace}"_s, client.Namespace).replace(u"{operation}"_s, request.Name);
    try {
        return SendHttp({.Method = u"POST"_s,
                         .Address = client.Address,
                         .Headers = {u"Content-Type: text/xml; charset="_s + QLatin1StringView(EncodingOf(client)),
                                     u"SOAPAction: \"%1\""_s.arg(action)},
                         .Body = BuildEnvelope(client, request),
                         .UserName = client.UserName,
                         .Password = client.Password,
                         .TimeLimit = client.TimeLimit});
    } catch (const EServerNotReached& error) {
        // Only this error is reported as not sent; after any other EWebError the service may have
        // done the operation.
        throw ESOAPNotSent(error.Message());
    } catch (const EWebError& error) {
        throw ESOAPHTTPException(error.Message());
    }
}

// --- Answers ---

SoapElement ReadElement(pugi::xml_node node, int depth = 0) {
    // Limits the recursion, so that a deeply nested answer raises an exception instead of
    // exhausting the stack.
    if (depth > MaxElementDepth)
        throw ESOAPHTTPException(u"Servisin yanıtı okunamadı; işlemin yapılıp yapılmadığı bilinmiyor."_s);
    // "soap:Body" becomes "Body". Attributes keep their prefix, as in "xsi:type".
    SoapElement element{QString::fromUtf8(node.name()).section(u':', -1)};
    for (const pugi::xml_attribute attribute : node.attributes())
        if (const QString name = QString::fromUtf8(attribute.name()); !name.startsWith(u"xmlns"))
            element.Attributes.emplace_back(name, QString::fromUtf8(attribute.value()));
    // Text and CDATA pieces are joined, even when elements stand between them. The parser has
    // already dropped comments and pieces of mere white space.
    for (const pugi::xml_node child : node.children()) {
        if (child.type() == pugi::node_element)
            element.Children.push_back(ReadElement(child, depth + 1));
        else
            element.Text += QString::fromUtf8(child.value());
    }
    return element;
}

// Converts an answer to UTF-8. Its bytes decide how it is read, since some services still answer in the Turkish code
// page, and not all of them declare it.
QByteArray ToUtf8(const QByteArray& answer) {
    // Recognizes UTF-16 and UTF-32 by a byte order mark or by the zero bytes around the first "<";
    // anything else is tried as UTF-8. If that fails, the answer is decoded as the code page.
    QStringDecoder decoder(QStringDecoder::encodingForData(answer, u'<').value_or(QStringDecoder::Utf8));
    const QString text = decoder(answer);
    return (decoder.hasError() ? Decode(answer) : text).toUtf8();
}

std::optional<SoapElement> ParseBody(const HttpResponse& response) {
    const QByteArray text = ToUtf8(response.Body);
    pugi::xml_document document;
    // The encoding is given explicitly, because the XML declaration may still name the one from
    // before the conversion.
    if (!document.load_buffer(text.constData(), size_t(text.size()), pugi::parse_default, pugi::encoding_utf8))
        return std::nullopt;
    const SoapElement envelope = ReadElement(document.document_element());
    const SoapElement& body = envelope.Child(u"Body");
    if (envelope.Name != u"Envelope" || body.Name.isEmpty()) return std::nullopt;
    // An empty body is a valid answer and gives an empty element, unlike an unreadable one.
    return body.Children.empty() ? SoapElement() : body.Children.front();
}

}  // namespace

const SoapElement& SoapElement::Child(QStringView name) const {
    // Static, since the caller gets a reference. A child that was found lives only as long as this
    // element.
    static const SoapElement none;
    const auto child = std::ranges::find_if(Children, [&](const SoapElement& each) { return each.Name == name; });
    return child == Children.end() ? none : *child;
}

bool SoapElement::ToBool() const {
    const QString text = Text.trimmed();
    return text == u"1" || SameName(text, u"true");
}

qint64 SoapElement::ToInt() const {
    bool isNumber = true;
    // toLongLong itself ignores blanks around the number, so " 42 " gives 42, while "12,5" and
    // numbers beyond 64 bits raise the error.
    const qint64 number = Text.trimmed().isEmpty() ? 0 : Text.toLongLong(&isNumber);
    if (!isNumber) throw EConvertError(u"Servisin yanıtındaki %1 bir sayı değil: %2"_s.arg(Name, Text));
    return number;
}

ESoapFault::ESoapFault(const SoapElement& fault)
    : EWebError(fault.Child(u"faultstring").Text),
      Code(fault.Child(u"faultcode").Text),
      Detail(fault.Child(u"detail")) {}

SoapElement SoapClient::Call(const SoapElement& request) const {
    const HttpResponse response = Post(*this, request);
    const std::optional<SoapElement> answer = ParseBody(response);
    // Comes before the status, because SOAP 1.1 sends faults with HTTP 500 and their text says
    // more than the number.
    if (answer && answer->Name == u"Fault") throw ESoapFault(*answer);
    if (response.Status == Unauthorized)
        throw ESOAPNotSent(
            u"Servis kullanıcı adını ya da şifreyi kabul etmedi; işlem yapılmadı. İkisini de kontrol ediniz "
            "(HTTP 401)."_s);
    if (!response.IsSuccess())
        throw ESOAPHTTPException(
            u"Servis hata bildirdi; işlemin yapılıp yapılmadığı bilinmiyor (HTTP %1)."_s.arg(response.Status));
    // Comes last, because error pages are often HTML: their status tells more than the failure to
    // parse them.
    if (!answer) throw ESOAPHTTPException(u"Servisin yanıtı okunamadı; işlemin yapılıp yapılmadığı bilinmiyor."_s);
    return *answer;
}
