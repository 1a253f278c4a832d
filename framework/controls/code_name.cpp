/*
 * Keeps a read-only edit in step with a code edit by wrapping that edit's change handler after
 * loading.
 */
#include "framework/controls/code_name.h"

#include <QPointer>

#include "framework/data/sql.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/thread_session.h"

namespace {
const ClassRegistration<TCodeName> registration;
}

TCodeName::TCodeName(TComponent* owner) : TZelEdit(owner) {
    SetReadOnly(true);
    TabStop = false;
    SetBeside(true);
    SetColor(clBtnFace);
}

void TCodeName::Loaded() {
    TZelEdit::Loaded();
    if (!CodeEdit) return;
    // The edit's earlier handler still runs first. The QPointer covers the case that this control
    // is gone by then.
    CodeEdit->OnChange = [own = CodeEdit->OnChange, name = QPointer(this)](TObject* sender) {
        own(sender);
        if (name) name->ShowName();
    };
    ShowName();
}

void TCodeName::ShowName() {
    const QString code = CodeEdit->Text().trimmed();
    // NameOf takes precedence and also receives empty codes, whereas NameQuery runs only for a
    // code that is not blank.
    if (NameOf) return SetText(NameOf(code));
    const bool isNamed = !code.isEmpty() && !NameQuery.isEmpty();
    SetText(isNamed ? ReadText(Sql(NameQuery, code, Session().GetValue())).value_or(QString()) : QString());
}

#include "moc_code_name.cpp"
