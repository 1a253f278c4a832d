#pragma once

#include "platform/script/script_value.h"
#include "platform/script/text_pattern.h"

// The object RegExp of VBScript. A script sets Pattern, IgnoreCase, Global and MultiLine, then calls Test, Replace or
// Execute.
class RegularExpression final : public AutomationObject {
public:
    QString TypeName() const override { return u"IRegExp2"_s; }
    int FindMember(QStringView name) const override;
    Variant Invoke(int member, Access access, std::span<Variant> arguments) override;

private:
    const TextPattern& CompilePattern();
    bool HasMatch(const QString& text);
    Variant ReplaceMatches(const QString& text, const QString& replacement);
    Variant FindMatches(const QString& text);

    QString pattern_;
    bool ignoresCase_ = false;
    bool isGlobal_ = false;
    bool isMultiLine_ = false;
    std::optional<TextPattern> compiled_;  // dropped when a property is set
};
