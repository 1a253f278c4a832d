#pragma once

#include "framework/foundation/basis_auto_intf_object.h"
#include "framework/foundation/thread_session.h"
#include "platform/data/ado.h"

EXCEPTION_CLASS(ZelRegistryException, Exception);

// Settings that follow the user from machine to machine, in a table that all companies share. Each setting has a name
// and a key, which belongs to the user or to the whole installation. Its value is a number or a text.
class ZelvarRegistry : public TBasisAutoIntfObject {
public:
    // Uses the session that `stackGlobal` carries, in any thread. `internalUsing` selects the framework's own keys,
    // which are separate from those of scripts.
    ZelvarRegistry(std::shared_ptr<IStackGlobal> stackGlobal, bool internalUsing);

    void OpenKey(const QString& key, bool forUser = true);
    void CloseKey();
    QString GetCurrentKey();  // the full key, as it is stored

    // A missing value is read as false, 0 or an empty text. A missing date raises EVariantError.
    bool ReadBool(const QString& name);
    TDateTime ReadDateTime(const QString& name);
    double ReadFloat(const QString& name);
    int ReadInteger(const QString& name);
    QString ReadString(const QString& name);
    void WriteBool(const QString& name, bool value) { Write(name, Variant(value ? -1.0 : 0.0), {}); }
    void WriteDateTime(const QString& name, TDateTime value) { Write(name, Variant(value), {}); }
    void WriteFloat(const QString& name, double value) { Write(name, Variant(value), {}); }
    void WriteInteger(const QString& name, int value) { Write(name, Variant(double(value)), {}); }
    void WriteString(const QString& name, const QString& value) { Write(name, Variant::Null(), value); }

protected:
    const AutomationMembers& Members() const override;

private:
    QString FullKey() const;
    void CheckNames(const QString& name) const;
    std::optional<Variant> Find(const QString& name, const QString& column);
    void Write(const QString& name, const Variant& number, const QString& text);

    QString key_;
    bool forUser_ = true;
    bool internalUsing_;
    std::shared_ptr<IStackGlobal> stackGlobal_;
    std::unique_ptr<TADOConnection> connection_;
    std::unique_ptr<TADOQuery> query_;
};

// Creates the settings object for scripts.
std::shared_ptr<AutomationObject> CreateZelvarRegistry(std::shared_ptr<IStackGlobal> stackGlobal);
