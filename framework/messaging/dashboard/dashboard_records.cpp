/*
 * Helpers for the data behind dashboard widgets: splitting delimited text into a list, showing
 * exported titles and rows in a grid window, and turning Base64 text into a bitmap. They share no
 * state, so they can be called in any order.
 */
#include "framework/messaging/dashboard/dashboard_records.h"

#include "framework/forms/grid_box_params.h"
#include "framework/foundation/messages.h"
#include "framework/product_lines/general_session.h"

namespace {

constexpr int CaptionText = -6584;
constexpr int ConfigurationCodeText = -2228;

}  // namespace

void SplitDelimitedText(QChar delimiter, const QString& text, TStrings& list) {
    list.Clear();
    // Splitting an empty text would give one empty part; this way the list stays empty. With ","
    // as delimiter, "a,,b" still gives three entries.
    if (text.isEmpty()) return;
    for (const QString& part : text.split(delimiter)) list.Add(part);
}

void ShowExportGrid(const TGridData_Rec& data) {
    TZelGridBoxParams box(nullptr);
    box.Caption = GetIdText(CaptionText);
    box.Width = 400;
    box.Height = 300;
    box.CellAutoHeight = true;
    box.ColumnAutoWidth = false;
    box.ApplyBestFit = false;
    box.ColumnMoving = true;
    box.ReturnRow = true;
    box.FormBorderStyle = TForm::bsSizeable;
    box.HideSelection = true;

    const TG_VClass* const session = GeneralSession();
    const bool hasConfigurations = session && session->EsnekYapVarMi();
    // Fields are named by position ("0", "1"), so columns with equal titles stay distinct.
    for (int i = 0; const QString& name : data.fSutunIsim)
        box.AddGridBoxColumn({.Caption = name,
                              .FieldName = QString::number(i++),
                              .Width = 90,
                              .Visible = hasConfigurations || name != GetIdText(ConfigurationCodeText)});
    box.ListSource = data.fSutunDeger;
    // Drops only rows without cells; a row of empty texts stays.
    std::erase(box.ListSource, QStringList());
    ShowGridBox(box);
}

TBitmap PngFromBase64(const QString& text) {
    const QByteArray bytes = QByteArray::fromBase64(text.toLatin1());
    // fromBase64 skips invalid characters instead of failing, so the signature has to reveal
    // unusable text.
    if (!bytes.startsWith("\x89PNG"))
        throw EInvalidGraphic(
            u"Grafiğin resmi kaydedilemedi. Sistem yöneticinize başvurunuz (resim PNG biçiminde değil)."_s);
    TBitmap image;
    image.LoadFromBytes(bytes);
    return image;
}
