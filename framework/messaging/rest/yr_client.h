#pragma once

#include "framework/messaging/rest/oauth1.h"
#include "platform/data/client_dataset.h"
#include "platform/web/http_client.h"

// Stored data sources contain these values as numbers.
enum TRESTRequestMethod { rmPOST, rmPUT, rmGET, rmDELETE, rmPATCH };
enum TAuthorizationMethod { amNone, amApiKey, amBearer, amBasic, amOA1, amOA2 };

// Sends a request to a web service and makes rows of its JSON answer. Only one thread may use it at a time.
class TYRClient : public TComponent {
public:
    explicit TYRClient(TComponent* owner = nullptr);

    TRESTRequestMethod RequestMethod = rmGET;
    QString BaseUrl;
    QString RootElement;  // the path of the array or object with the rows: "data.items", "pages[0].rows"
    std::chrono::milliseconds TimeLimit = HttpRequest().TimeLimit;

    // SetAuthorizationMethod reads these parameters when it is called:
    //   amApiKey  name, value, kind (0 cookie, 1 query or form field, 2 part of the address, 3 header, 4 body)
    //   amBearer  token
    //   amBasic   user, password
    //   amOA1     "0" for HMAC-SHA1, consumer key, consumer secret, token, token secret
    //   amOA2     token, the text before it
    QString StrParam1, StrParam2, StrParam3, StrParam4, StrParam5, StrParam6;
    TAuthorizationMethod AuthorizationMethod() const { return method_; }
    void SetAuthorizationMethod(TAuthorizationMethod method);

    void AddToHeader(const QString& key, const QString& value);
    void ClearParams() { parameters_.clear(); }  // also removes those of amApiKey and amOA2

    // Raises EWebError. The data set stays closed when the answer has no rows or columns.
    void SendRequest();
    const QString& JsonText() const { return jsonText_; }
    TClientDataSet* const ClientDataset;

private:
    enum ParameterKind { Cookie, QueryOrForm, UrlSegment, Header, RequestBody };
    struct Parameter {
        QString name;
        QString value;
        ParameterKind kind;
    };
    using Authenticator = std::function<void(HttpRequest&, const NamedValues& formFields)>;

    HttpRequest Request() const;

    TAuthorizationMethod method_ = amNone;
    Authenticator authenticator_;
    std::vector<Parameter> parameters_;
    QString jsonText_;
};
