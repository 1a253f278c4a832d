#pragma once

#include "framework/foundation/thread_session.h"
#include "framework/script/zel_root_object.h"

class TComponent;
class TXQuery;
class TZelStrings;

// A query of the framework for scripts and other programs, which browse, write and set it up by name. It works in the
// session that it was made in.
class TZelComQuery : public ZelRootObject {
public:
    TZelComQuery(TXQuery* Query, bool FreeQuery, std::shared_ptr<IStackGlobal> StackGlobal);
    // Over a new query that stands on its first row after opening.
    TZelComQuery(TComponent* AOwner, std::shared_ptr<IStackGlobal> StackGlobal);
    ~TZelComQuery() override;

    Variant Invoke(int member, Access access, std::span<Variant> arguments) override;

    const std::shared_ptr<TZelStrings>& SQL() const { return FSQL; }
    const std::shared_ptr<TZelStrings>& MasterFields() const { return FMasterFields; }
    std::shared_ptr<TZelComQuery> Clone() const;

    // From module 5000 on these tell the database's logs who writes, in place of the running program.
    int CustomMdlNo() const { return FCustomMdlNo; }
    void SetCustomMdlNo(int value);
    int CustomPrgNo() const { return FCustomPrgNo; }
    void SetCustomPrgNo(int value) { FCustomPrgNo = value; }
    const QString& CustomCaption() const { return FCustomCaption; }
    void SetCustomCaption(const QString& value) { FCustomCaption = value; }

protected:
    const AutomationMembers& Members() const override;

private:
    static const AutomationMembers& QueryMembers();
    QString QueryInfo() const;

    QPointer<TObject> FXQuery;
    bool FMustFree;
    std::shared_ptr<IStackGlobal> FStackGlobal;
    std::shared_ptr<TZelStrings> FSQL;
    std::shared_ptr<TZelStrings> FMasterFields;
    int FCustomMdlNo = -1;
    int FCustomPrgNo = -1;
    QString FCustomCaption;
};

class ZelPTXQuery : public ZelPRootObject {
    Q_OBJECT

public:
    std::shared_ptr<AutomationObject> GetZelvarCOMInterface(TObject* object) const override;
};
