#include "platform/data/parameters.h"

#include <algorithm>

#include "platform/data/field.h"
#include "platform/data/sql_quotes.h"
#include "platform/runtime/exceptions.h"

namespace {

bool IsNameLetter(QChar c) { return c.isLetterOrNumber() || c == u'_'; }

}  // namespace

BoundStatement BindNames(QStringView statement) {
    BoundStatement bound;
    bound.text.reserve(statement.size());
    for (qsizetype place = 0; place < statement.size();) {
        const qsizetype end = SkipQuotedOrComment(statement, place);
        if (end > place) {
            bound.text += statement.sliced(place, end - place);
            place = end;
            continue;
        }
        const QChar c = statement[place++];
        if (c == u'?') bound.names.emplace_back();
        const bool isName = c == u':' && place < statement.size() && IsNameLetter(statement[place]) &&
                            (place < 2 || statement[place - 2] != u':');
        if (!isName) {
            bound.text += c;
            continue;
        }
        const qsizetype start = place;
        while (place < statement.size() && IsNameLetter(statement[place])) ++place;
        bound.names.push_back(statement.sliced(start, place - start).toString());
        bound.text += u'?';
    }
    return bound;
}

TParameter* TParameters::FindParam(QStringView name) {
    const auto found =
        std::ranges::find_if(items_, [name](const TParameter& item) { return SameName(item.Name, name); });
    return found == items_.end() ? nullptr : &*found;
}

TParameter& TParameters::ParamByName(QStringView name) {
    if (TParameter* parameter = FindParam(name)) return *parameter;
    throw EDatabaseError(u"Parameter '%1' not found"_s.arg(name));
}

TParameter& TParameters::CreateParameter(const QString& name, TFieldType type, const Variant& value) {
    return items_.emplace_back(TParameter{name, type, value});
}

void TParameters::ParseSQL(QStringView statement) {
    TParameters parsed;
    for (const QString& name : BindNames(statement).names) {
        if (!name.isEmpty() && parsed.FindParam(name)) continue;
        const TParameter* known = name.isEmpty() ? nullptr : FindParam(name);
        parsed.items_.push_back(known ? *known : TParameter{name});
    }
    *this = std::move(parsed);
}

namespace {

Variant ConvertToDataType(const TParameter& parameter) {
    // Texts stay as they were given. ConvertToType leaves bytes unchanged, too.
    const bool staysUnchanged = parameter.DataType == ftUnknown || IsTextType(parameter.DataType);
    return staysUnchanged ? parameter.Value : ConvertToType(parameter.Value, parameter.DataType);
}

}  // namespace

std::vector<Variant> TParameters::ValuesFor(const std::vector<QString>& names) {
    std::vector<Variant> values;
    for (const QString& name : names) {
        if (name.isEmpty() && values.size() < items_.size())
            values.push_back(ConvertToDataType(items_[values.size()]));
        else
            values.push_back(ConvertToDataType(ParamByName(name)));
    }
    return values;
}

std::vector<Variant> TParameters::Values() const {
    std::vector<Variant> values;
    for (const TParameter& item : items_) values.push_back(ConvertToDataType(item));
    return values;
}
