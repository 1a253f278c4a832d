#include "framework/forms/form_test_file.h"

#include <QDir>
#include <QTemporaryDir>

#include "framework/forms/input_box.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/command_switches.h"
#include "framework/foundation/settings.h"
#include "framework/foundation/thread_session.h"
#include "framework/foundation/variant_routines.h"
#include "framework/grids/str_grid.h"
#include "framework/grids/str_grid2.h"
#include "platform/controls/edit.h"
#include "platform/components/type_info.h"
#include "platform/runtime/string_list.h"
#include "platform/services/folders.h"
#include "platform/services/text_file.h"
#include "platform/workbook/spread_sheet.h"
#include "platform/workbook/workbook_files.h"

namespace {

const QString Rows = u"DataEx"_s;

// Returns the property that contains what a control shows. It is empty for passwords and for classes that are not
// exported.
QString ExportedProperty(const TControl& control) {
    if (const auto* edit = dynamic_cast<const TCustomEdit*>(&control); edit && !edit->PasswordChar().isEmpty())
        return {};
    static const std::pair<QString, QStringList> classes[] = {
        {u"Caption"_s, u"TGroupBox TTabSheet TButton TZxPanel"_s.split(u' ')},
        {u"Text"_s,
         u"TDBEdit TDBNEdit TDBNumber TAdrInput TEdit TZelEdit TZelMaskEdit TDateTimePicker TZxMaskEdit"_s.split(u' ')},
        {u"Items"_s,
         u"TDBRadioGroup TDBComboBox TRadioGroup TListView TZelComboBox TListBox TCheckListBox"_s.split(u' ')},
        {u"Lines"_s, u"TZelDBMemo TMemo"_s.split(u' ')},
        {u"Checked"_s, u"TCheckBox TDBCheckBox TRadioButton"_s.split(u' ')},
        {Rows, u"TZelCompGrid TStrGrid TZelvarGrid TZelvarGrid2 TF1Book_5"_s.split(u' ')},
    };
    for (const auto& [property, names] : classes)
        if (names.contains(control.ClassName(), Qt::CaseInsensitive))
            return property == Rows || IsPublished(&control, property) ? property : QString();
    return {};
}

void Collect(const TWinControl& parent, std::vector<const TControl*>& found) {
    for (const TControl* control : parent.Controls()) {
        const auto* window = dynamic_cast<const TWinControl*>(control);
        if (!window || window->Name().isEmpty()) continue;
        if (!ExportedProperty(*window).isEmpty()) found.push_back(window);
        Collect(*window, found);
    }
}

QString DisplayValue(const TControl& control, const QString& property) {
    const PropertyInfo& info = TypeInfo::Of(&control).Get(property);
    if (info.Kind() != PropertyKind::Class) return VariantToText(info.Value(&control));
    const auto* lines = dynamic_cast<const TStrings*>(info.Object(&control));
    if (!lines) return {};
    if (property == u"Lines") return lines->Text();
    if (!IsPublished(&control, u"ItemIndex")) return {};
    return lines->ToList().value(std::max<qint64>(PropertyValue(&control, u"ItemIndex").ToInt(), 0));
}

template <class Grid>
QStringList RowsOf(const Grid& grid) {
    QStringList rows;
    for (int row = 0; row < grid.RowCount(); ++row) {
        QStringList cells;
        for (int column = 0; column < grid.ColCount(); ++column) cells.append(grid.Cells(column, row));
        if (const QString text = cells.join(u'\t').trimmed(); !text.isEmpty()) rows.append(text);
    }
    return rows;
}

QStringList RowsOf(const TdxSpreadSheet& book) {
    const QTemporaryDir folder;
    const QString file = folder.filePath(u"rows.txt"_s);
    WriteSeparatedText(book.ActiveSheet().Cells(), file, u'\t', {.showsZeros = book.ShowZeroValues()});
    TStringList lines;
    lines.SetText(ReadTextFile(file));
    return lines.ToList();
}

bool IsBook(const TControl* control) { return dynamic_cast<const TdxSpreadSheet*>(control); }

QStringList DataOf(const TControl& control) {
    if (IsBook(&control)) return RowsOf(static_cast<const TdxSpreadSheet&>(control));
    const auto* grid = dynamic_cast<const TStrGrid*>(&control);
    return grid ? RowsOf(*grid) : RowsOf(dynamic_cast<const TStrGrid2&>(control));
}

// The columns are padded with this character, as in the files of earlier versions, because the files are compared byte
// by byte.
QString Line(const QString& className, const QString& name, const QString& value) {
    constexpr QChar filler(0);
    return className.leftJustified(30, filler) + u'\t' + name.leftJustified(30, filler) + u'\t' +
           value.leftJustified(50, filler);
}

QStringList LinesOf(const TControl& control) {
    const QString property = ExportedProperty(control);
    const QString value = property != Rows   ? DisplayValue(control, property)
                          : IsBook(&control) ? u"Rapor Data"_s
                                             : u"Grid Data"_s;
    const QString line = Line(control.ClassName(), control.Name(), value.isEmpty() ? u"Empty"_s : value);
    if (property != Rows) return {line};
    return QStringList{QString(), line} + DataOf(control) + QStringList{QString(93, u'-')};
}

}  // namespace

bool WritesTestFiles() { return HasCommandSwitch(u"CREATETESTFILE"_s); }

void WriteTestFileIfEnabled(TForm& form) {
    if (WritesTestFiles() && IsDevelopmentCustomer()) WriteTestFile(form);
}

void WriteTestFile(TForm& form) {
    std::vector<const TControl*> controls;
    Collect(form, controls);
    if (controls.empty()) return;
    std::stable_sort(controls.begin(), controls.end(), [](const TControl* a, const TControl* b) {
        return a->ClassName().compare(b->ClassName(), Qt::CaseInsensitive) < 0;
    });
    QStringList lines = {Line(u"Class Adı"_s, u"Kontol Adı"_s, u"Deger"_s), QString(108, u'-')};
    for (const TControl* control : controls) lines += LinesOf(*control);

    const Variant name = ShowInputBox(&form, {.Caption = u"Test Dosya İsmini Giriniz "_s, .initValue = form.Caption()});
    if (name.IsNull()) return;
    const auto& version = Session().OnayliVer();
    const QDir folder(NativePath(u"%1TestFiles\\%2_%3_%4"_s.arg(Session().RootProgDir())
                                     .arg(version.Major())
                                     .arg(version.Minor())
                                     .arg(version.Release())));
    folder.mkpath(u"."_s);
    const QString ending = std::ranges::any_of(controls, IsBook) ? u"_Report.txt"_s : u".txt"_s;
    WriteTextFile(folder.filePath(name.ToText().replace(u'/', u'_').replace(u'\\', u'_') + ending),
                  lines.join(u"\r\n"_s) + u"\r\n"_s);
}
