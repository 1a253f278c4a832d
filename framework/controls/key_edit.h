#pragma once

#include "framework/controls/control_text.h"
#include "framework/controls/dbn_edit.h"

// An edit over the key of the record that a form shows. What is typed here looks for another record: it never changes
// the key of this one. The form finds the record in OnExit, by Typed().
class TKeyEdit : public TDBNEdit, public ILookUpSetValue {
    Q_OBJECT

public:
    explicit TKeyEdit(TComponent* owner = nullptr);

    // What stood in the edit when it was left; by then it shows the key of the record again.
    const QString& TypedKey() const { return typed_; }
    // For OnExit: the key that is looked for in its place.
    void SetTypedKey(const QString& key) { typed_ = key; }
    // A key that was picked leads to its record at once.
    void SetValue(const QString& text) override;

protected:
    void Change() override { TCustomMaskEdit::Change(); }
    void Exit() override;

private:
    QString typed_;
};
