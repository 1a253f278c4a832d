/*
 * Turns a stored description of a web request into an HTTP call and its JSON answer into a data
 * set. Parameters and the authentication method are collected first; SendRequest then has Request
 * assemble the call, finds the rows under RootElement and lets FillTable derive the columns from
 * the values. ClearParams belongs before SetAuthorizationMethod, since some methods store their
 * value among the parameters.
 */
#include "framework/messaging/rest/yr_client.h"

#include <QRegularExpression>

#include "platform/services/json.h"

namespace {

const Json* FindRoot(const Json& answer, const QString& path) {
    static const QRegularExpression separators(uR"([.\[\]])"_s);
    const Json* value = &answer;
    // "pages[0].rows" gives the steps pages, 0 and rows; an empty path gives the whole answer. A
    // number that is no valid index of an array is looked up as a member name, which fails on an
    // array and so returns null.
    for (const QString& step : path.trimmed().split(separators, Qt::SkipEmptyParts)) {
        const auto index = ParseInt(step);
        if (value->is_array() && index && size_t(*index) < value->size())
            value = &(*value)[size_t(*index)];
        else if (const auto member = value->find(step.toStdString()); member != value->end())
            value = &*member;
        else
            return nullptr;
    }
    return value;
}

TFieldType TypeOf(const Json& value) {
    if (value.is_null()) return ftUnknown;
    if (value.is_boolean()) return ftBoolean;
    if (value.is_number_integer()) return ftLargeint;
    return value.is_number() ? ftFloat : ftWideString;
}

// The type of a column must fit all its values.
TFieldType CommonType(TFieldType a, TFieldType b) {
    // ftUnknown stands for a column with only nulls so far, so the other type wins. 1 and 2.5 make
    // a float column, true and 1 a text column.
    if (a == ftUnknown || a == b) return b;
    if (b == ftUnknown) return a;
    return IsNumberType(a) && IsNumberType(b) && a != ftBoolean && b != ftBoolean ? ftFloat : ftWideString;
}

QString TextOf(const Json& value) {
    // Strings come without quotes; nested objects and arrays are kept as their JSON text.
    return value.is_string() ? value.get<QString>() : QString::fromStdString(value.dump());
}

// The type is the column's, not the value's: in a float column 1 is read as 1.0, in a text column
// as "1".
Variant ValueOf(const Json& value, TFieldType type) {
    if (value.is_null()) return Variant::Null();
    switch (type) {
        case ftBoolean: return value.get<bool>();
        case ftLargeint: return value.get<qint64>();
        case ftFloat: return value.get<double>();
        default: return TextOf(value);
    }
}

// Goes over the rows twice, because the columns must be complete before the table is opened and a
// later row can add or widen one.
void FillTable(TClientDataSet& table, const Json& root) {
    Json rows = root.is_array() ? root : Json::array({root});
    std::map<std::string, size_t> places;
    for (Json& row : rows) {
        // Plain values get a column of their own: [1, 2] becomes two rows with the column "value".
        if (!row.is_object()) row = Json{{"value", row}};
        for (const auto& [name, value] : row.items()) {
            // The size before the push is the index of the new column; a known name keeps its
            // first index.
            const auto [place, isNew] = places.emplace(name, table.FieldDefs.size());
            if (isNew) table.FieldDefs.push_back({QString::fromStdString(name)});
            TFieldDef& column = table.FieldDefs[place->second];
            column.DataType = CommonType(column.DataType, TypeOf(value));
            column.Size = std::max(column.Size, int(TextOf(value).size()));
        }
    }
    if (table.FieldDefs.empty()) return;
    for (TFieldDef& column : table.FieldDefs) {
        // A column with nothing but nulls becomes text.
        if (column.DataType == ftUnknown) column.DataType = ftWideString;
        if (column.DataType != ftWideString) column.Size = 0;
    }
    table.Open();
    for (const Json& row : rows) {
        table.Append();
        for (const auto& [name, value] : row.items()) {
            TField* const field = table.Field(int(places[name]));
            field->SetValue(ValueOf(value, field->DataType));
        }
        table.Post();
    }
    table.First();
}

}  // namespace

TYRClient::TYRClient(TComponent* owner) : TComponent(owner), ClientDataset(new TClientDataSet(this)) {}

void TYRClient::SetAuthorizationMethod(TAuthorizationMethod method) {
    method_ = method;
    switch (method) {
        case amNone: authenticator_ = {}; return;
        case amApiKey: {
            // Checked as a number before the cast, so a stored kind outside 0 to 4 never becomes a
            // ParameterKind.
            const qint64 kind = TextToIntStrict(StrParam3);
            if (kind < Cookie || kind > RequestBody)
                throw EConvertError(
                    u"Veri kaynağının tanımı hatalı. Sistem yöneticinize başvurunuz (parametre türü '%1')."_s.arg(
                        StrParam3));
            return parameters_.push_back({StrParam1, StrParam2, ParameterKind(kind)});
        }
        case amBearer:
            // The functions copy the StrParam values, so changing those later has no effect until
            // this method is called again.
            authenticator_ = [token = StrParam1](HttpRequest& request, const NamedValues&) {
                request.Headers += u"Authorization: Bearer "_s + token;
            };
            return;
        case amBasic:
            authenticator_ = [user = StrParam1, password = StrParam2](HttpRequest& request, const NamedValues&) {
                request.UserName = user;
                request.Password = password;
            };
            return;
        case amOA1:
            // Only "0" selects HMAC-SHA1; other texts, even an empty one, mean PLAINTEXT.
            authenticator_ = [signer = OAuth1Signer{StrParam1 != u"0", StrParam2, StrParam3, StrParam4, StrParam5}](
                                 HttpRequest& request, const NamedValues& fields) {
                request.Headers += u"Authorization: "_s + signer.Authorization(request.Method, request.Address, fields);
            };
            return;
        // The two texts are joined without a separator, so StrParam2 must end with its own blank,
        // as in "Bearer ".
        case amOA2: authenticator_ = {}; return AddToHeader(u"Authorization"_s, StrParam2 + StrParam1);
    }
}

void TYRClient::AddToHeader(const QString& key, const QString& value) { parameters_.push_back({key, value, Header}); }

// Parameters are sent as they are written, so whoever defines the data source must encode them.
HttpRequest TYRClient::Request() const {
    static const QStringList verbs = {u"POST"_s, u"PUT"_s, u"GET"_s, u"DELETE"_s, u"PATCH"_s};
    // RequestMethod indexes the list, whose order must match TRESTRequestMethod.
    if (RequestMethod < 0 || RequestMethod >= verbs.size())
        throw EWebError(u"Veri kaynağının tanımı hatalı. Sistem yöneticinize başvurunuz (istek yöntemi)."_s);
    HttpRequest request{.Method = verbs[RequestMethod], .Address = BaseUrl.trimmed()};
    request.TimeLimit = TimeLimit;
    QStringList cookies, fields;
    NamedValues formFields;
    for (const auto& [name, value, kind] : parameters_) {
        switch (kind) {
            case Cookie: cookies += name + u'=' + value; break;
            case QueryOrForm:
                fields += name + u'=' + value;
                // The signer expects fields that are not encoded, so "a%20b" is handed over as "a
                // b".
                formFields.emplace_back(name, QString::fromUtf8(QByteArray::fromPercentEncoding(value.toUtf8())));
                break;
            case UrlSegment: request.Address.replace(u'{' + name + u'}', value); break;
            case Header: request.Headers += name + u": "_s + value; break;
            case RequestBody: request.Body += value.toUtf8(); break;
        }
    }
    // A header among the parameters takes precedence over the default; names are compared up to
    // the colon.
    const auto addUnlessGiven = [&](const QString& name, const QString& value) {
        const auto isIt = [&](const QString& line) { return SameName(line.section(u':', 0, 0).trimmed(), name); };
        if (std::ranges::none_of(request.Headers, isIt)) request.Headers += name + u": "_s + value;
    };
    if (!cookies.isEmpty()) request.Headers += u"Cookie: "_s + cookies.join(u"; "_s);
    addUnlessGiven(u"Accept"_s, u"application/json"_s);
    // Must come before the fields fill the body, or a form would get the JSON type by default.
    if (!request.Body.isEmpty()) addUnlessGiven(u"Content-Type"_s, u"application/json"_s);
    // Fields form the body only if the method allows one and no body parameter has filled it.
    // Otherwise they join the query.
    if (RequestMethod != rmGET && RequestMethod != rmDELETE && request.Body.isEmpty()) {
        request.Body = fields.join(u'&').toUtf8();  // sent as a form
    } else if (!fields.isEmpty()) {
        request.Address += (request.Address.contains(u'?') ? u'&' : u'?') + fields.join(u'&');
        // The signer reads the query from the address itself; keeping the fields here would sign
        // them twice.
        formFields.clear();
    }
    // Runs last because an OAuth 1.0 signature covers the final address.
    if (authenticator_) authenticator_(request, formFields);
    return request;
}

void TYRClient::SendRequest() {
    // The old result goes first, so a failed request leaves no earlier rows or text behind.
    ClientDataset->Close();
    ClientDataset->FieldDefs.clear();
    jsonText_.clear();
    const HttpResponse response = SendHttp(Request());
    if (!response.IsSuccess()) throw EWebError(u"401 Unauthorized"_s);  // callers recognise each refusal by this text
    const Json answer = Json::parse(response.Body.begin(), response.Body.end(), nullptr, false);
    if (answer.is_discarded()) {
        // An empty body is no error; the data set just stays closed.
        if (response.Body.trimmed().isEmpty()) return;
        throw EWebError(u"Bilgiler alınamadı: sunucunun yanıtı anlaşılamadı. Sistem yöneticinize başvurunuz."_s);
    }
    // Stored before the search, so JsonText can still show the answer when RootElement isn't found
    // in it.
    jsonText_ = QString::fromUtf8(response.Body);
    const Json* const root = FindRoot(answer, RootElement);
    if (!root)
        throw EWebError(
            u"Bilgiler alınamadı: sunucunun yanıtında '%1' yok. Sistem yöneticinize başvurunuz."_s.arg(RootElement));
    if (!root->is_null()) FillTable(*ClientDataset, *root);
}
