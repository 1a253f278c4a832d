/*
 * Sets one height for the selected rows or one width for the selected columns of a report book.
 * ShowHWDlg stores the book and the choice between the two in the form before showing it, because
 * the OK handler works with both.
 */
#include "framework/reports/hw_dlg.h"

#include "framework/controls/zel_bit_button.h"
#include "framework/controls/zel_edit.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/messages.h"
#include "framework/foundation/thread_session.h"
#include "framework/reports/rapor_book.h"
#include "platform/controls/standard.h"

#include "framework/reports/hw_dlg.form.inc"

void ShowHWDlg(IRaporBook& Book, bool IsHeight) {
    const std::unique_ptr<THWDlg> dialog(CreateComponent<THWDlg>(nullptr, -1, -1));
    dialog->Book = &Book;
    dialog->GYukseklikmi = IsHeight;
    dialog->SetCaption(IsHeight ? u"Satır Yüksekliği"_s : u"Kolon Genişliği"_s);
    if (!IsHeight) dialog->Birim_L->SetCaption(Book.IsClassic() ? u"(256 = bir harf)"_s : u"nokta"_s);
    constexpr int usualHeight = 300;
    dialog->UpDown1->SetPosition(IsHeight ? usualHeight : Book.GetColWidth(Book.Col() - (Book.IsClassic() ? 0 : 1)));
    dialog->ShowModal();
}

void THWDlg::FormActivate(TObject*) { Session().SetZelvar_Program(913); }

void THWDlg::OKBtnClick(TObject*) {
    const qint64 size = TextToIntStrict(SayiEdit->Text());
    // A typed number has to respect the maximum of the arrows, and is checked before it is
    // narrowed to qint16 below.
    if (size < 0 || size > UpDown1->Max) RaiseWarning(u"0 ile %1 arasında bir sayı giriniz."_s.arg(UpDown1->Max));
    int row1 = 0, col1 = 0, row2 = 0, col2 = 0;
    Book->GetSelection(0, row1, col1, row2, col2);
    // The selection needs a shift by 1 unless the book is classic: a selection of rows 2 to 4 sets
    // the heights of rows 3 to 5.
    const int first = Book->IsClassic() ? 0 : 1;
    if (GYukseklikmi)
        Book->SetRowHeight(row1 + first, row2 + first, qint16(size), false);
    else
        Book->SetColWidth(col1 + first, col2 + first, qint16(size), false);
    ModalResult = mrOk;
}

#include "moc_hw_dlg.cpp"
