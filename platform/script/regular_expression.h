#pragma once

#include <QRegularExpression>

#include "platform/script/script_value.h"

// The language's own RegExp: Pattern, IgnoreCase, Global and MultiLine, then Test, Replace or Execute.
class RegularExpression final : public AutomationObject {
public:
    QString TypeName() const override { return u"IRegExp2"_s; }
    int FindMember(QStringView name) const override;
    Variant Invoke(int member, Access access, std::span<Variant> arguments) override;

private:
    QRegularExpression Expression() const;
    Variant Replaced(const QString& text, const QString& replacement) const;
    Variant Matches(const QString& text) const;

    QString pattern_;
    bool ignoresCase_ = false;
    bool isGlobal_ = false;
    bool isMultiLine_ = false;
};
