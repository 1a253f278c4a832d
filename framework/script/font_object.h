#pragma once

#include "framework/script/zel_root_object.h"

class TFont;

// The font of a control or a canvas. Changes by a script are visible at once.
class FontObject : public AutomationObject {
public:
    explicit FontObject(TFont* font);

    QString TypeName() const override { return u"Font"_s; }
    int FindMember(QStringView name) const override;
    const void* MemberTableKey() const override;
    Variant Invoke(int member, Access access, std::span<Variant> arguments) override;
    std::vector<QString> MemberNames() const override;

private:
    static const AutomationMembers& Members();
    TFont& Font() const;

    QPointer<TObject> font_;
};

class ZelPTFont : public ZelPRootObject {
    Q_OBJECT

public:
    std::shared_ptr<AutomationObject> GetZelvarCOMInterface(TObject* object) const override;
};
