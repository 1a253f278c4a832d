#pragma once

#include "framework/controls/control_text.h"
#include "framework/controls/dbn_edit.h"

// An edit for the key of the record that a form shows. Typing here searches for another record and never changes the
// key of the current one. The form finds the record in OnExit, by TypedKey().
class TKeyEdit : public TDBNEdit, public ILookUpSetValue {
    Q_OBJECT

public:
    explicit TKeyEdit(TComponent* owner = nullptr);

    // The text that was in the edit when the user left it. In OnExit the edit itself already shows the key of the
    // current record again.
    const QString& TypedKey() const { return typed_; }
    // For OnExit handlers: replaces the typed key by the one to search for.
    void SetTypedKey(const QString& key) { typed_ = key; }
    // Enters a picked key and shows its record at once.
    void SetValue(const QString& text) override;

protected:
    void Change() override { TCustomMaskEdit::Change(); }
    void Exit() override;

private:
    QString typed_;
};
