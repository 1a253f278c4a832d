#include "module/shell/iban_edits.h"

#include <QScopeGuard>

#include "framework/foundation/messages.h"

namespace {
const ClassRegistration<TDBIBANEdit> registration;
}

TDBIBANEdit::TDBIBANEdit(TComponent* owner) : TDBNEdit(owner) { SetMaxLength(LongestIBAN); }

void TDBIBANEdit::FocusIBAN() {
    if (CanFocus()) SetFocus();
}

// An IBAN that was copied with blanks is longer than the edit allows. It must not be cut, since it would then be
// another account.
void TDBIBANEdit::PasteFromClipboard() {
    if (ReadOnly()) return;
    constexpr int roomForGroups = 255;
    const int longest = MaxLength();
    const QString before = Text();
    const auto limits = qScopeGuard([&] { SetMaxLength(longest); });
    const int start = SelStart(), length = SelLength();
    SetMaxLength(roomForGroups);  // this clears the selection
    SetSelStart(start);
    SetSelLength(length);
    TDBNEdit::PasteFromClipboard();
    const QString pasted = RemoveBlanks(Text());
    const bool fits = pasted.size() <= longest;
    SetText(fits ? pasted : before);
    if (!fits) ShowMessageBox(u"IBAN en çok %1 karakter olabilir."_s.arg(longest), InformationMessage);
}

#include "moc_iban_edits.cpp"
