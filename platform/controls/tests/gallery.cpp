/*
 * Fills a sample form with data when it is created, so that its grid, tree and lists have
 * something to show. The event handlers just add a word to the log, from which one can tell which
 * of them ran and in what order.
 */
#include "platform/controls/tests/gallery.h"

#include "platform/controls/standard.h"
#include "platform/controls/tests/gallery_frame.h"

#include "platform/controls/tests/gallery.form.inc"

void TGalleryForm::FormCreate(TObject*) {
    log += u"create"_s;
    const QStringList titles{u"No"_s, u"Kazanç"_s, u"Gün"_s, u"Tutar"_s};
    // The column comes first, then the row. Row 0 holds the titles, and the third column stays
    // empty below its title.
    for (int i = 0; i < 4; ++i) Tablo->SetCells(i, 0, titles[i]);
    for (int row = 1; row < 6; ++row) {
        Tablo->SetCells(0, row, QString::number(row));
        Tablo->SetCells(1, row, u"Fazla çalışma"_s);
        Tablo->SetCells(3, row, u"1.234,50"_s);
    }
    TTreeNode* merkez = Birimler->Items()->Add(u"Merkez"_s);
    Birimler->Items()->AddChild(merkez, u"Muhasebe"_s);
    Birimler->Items()->AddChild(merkez, u"İnsan Kaynakları"_s);
    merkez->Expand(true);
    for (const QString& bank : {u"Ziraat"_s, u"Halkbank"_s}) Liste2->Add(bank)->SetSubItem(0, u"Kadıköy"_s);
    Liste2->Item(0)->SetChecked(true);
    Secim->SetChecked(1, true);
    Secim->SetItemEnabled(2, false);
}

void TGalleryForm::KaydetClick(TObject*) { log += u"save"_s; }
void TGalleryForm::SicilNoExit(TObject*) { log += u"exit"_s; }

#include "moc_gallery.cpp"
