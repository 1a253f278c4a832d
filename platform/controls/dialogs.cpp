#include "platform/controls/dialogs.h"

#include <QApplication>
#include <QColorDialog>
#include <QFileDialog>
#include <QFontDialog>
#include <QScopeGuard>

#include "platform/components/guarded.h"
#include "platform/controls/dialog_answers.h"
#include "platform/controls/font.h"

namespace {

const ClassRegistration<TOpenDialog> openDialog;
const ClassRegistration<TSaveDialog> saveDialog;
const ClassRegistration<TFolderDialog> folderDialog;
const ClassRegistration<TFontDialog> fontDialog;
const ClassRegistration<TColorDialog> colorDialog;

// "Metin|*.txt;*.csv|Tümü|*.*" as the toolkit wants it.
QStringList NameFilters(const QString& filter) {
    const QStringList parts = filter.split(u'|');
    QStringList filters;
    for (qsizetype i = 0; i + 1 < parts.size(); i += 2) {
        QString name = parts[i];
        if (const qsizetype patterns = name.indexOf(u'('); patterns >= 0) name = name.first(patterns);
        const QString masks = QString(parts[i + 1]).replace(u"*.*"_s, u"*"_s).replace(u';', u' ');
        filters.append(u"%1 (%2)"_s.arg(name.trimmed(), masks));
    }
    return filters;
}

}  // namespace

Event<bool> TCommonDialog::OnModalState;

bool TCommonDialog::Execute() {
    OnModalState(true);
    const auto closed = qScopeGuard([] { Guarded([] { OnModalState(false); }); });
    if (DialogAnswers* answers = DialogAnswers::Current()) return answers->Execute(*this);
    return Ask();
}

bool TOpenDialog::AskForFile(bool toSave) {
    QFileDialog dialog(QApplication::activeWindow(), Title, InitialDir);
    dialog.setAcceptMode(toSave ? QFileDialog::AcceptSave : QFileDialog::AcceptOpen);
    dialog.setFileMode(toSave || !(options_ & ofFileMustExist) ? QFileDialog::AnyFile
                       : options_ & ofAllowMultiSelect         ? QFileDialog::ExistingFiles
                                                               : QFileDialog::ExistingFile);
    dialog.setOption(QFileDialog::DontConfirmOverwrite, !(options_ & ofOverwritePrompt));
    dialog.setDefaultSuffix(DefaultExt);
    const QStringList filters = NameFilters(Filter);
    dialog.setNameFilters(filters);
    if (FilterIndex > 0 && FilterIndex <= filters.size()) dialog.selectNameFilter(filters[FilterIndex - 1]);
    if (!FileName.isEmpty()) dialog.selectFile(FileName);
    if (dialog.exec() != QDialog::Accepted) return false;
    Files = dialog.selectedFiles();
    FileName = Files.value(0);
    FilterIndex = int(filters.indexOf(dialog.selectedNameFilter())) + 1;
    return true;
}

bool TFolderDialog::Ask() {
    const QString folder = QFileDialog::getExistingDirectory(QApplication::activeWindow(), Title, Folder);
    if (folder.isEmpty()) return false;
    Folder = folder;
    return true;
}

TFontDialog::TFontDialog(TComponent* owner) : TCommonDialog(owner), font_(std::make_unique<TFont>()) {}
TFontDialog::~TFontDialog() = default;

bool TFontDialog::Ask() {
    bool accepted = false;
    const QFont chosen = QFontDialog::getFont(&accepted, font_->Drawn(), QApplication::activeWindow());
    if (!accepted) return false;
    font_->Follow(chosen);
    if (MaxFontSize && font_->Size() > MaxFontSize) font_->SetSize(MaxFontSize);
    return true;
}

bool TColorDialog::Ask() {
    const QColor chosen = QColorDialog::getColor(QColor(ColorToRgb(Color)), QApplication::activeWindow());
    if (chosen.isValid()) Color = RgbToColor(chosen.rgb());
    return chosen.isValid();
}

#include "moc_dialogs.cpp"
