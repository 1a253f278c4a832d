/*
 * Runs the dialogs for files, folders and fonts. Execute announces the start and end through
 * OnModalState and passes the question either to the current DialogAnswers or to the Ask of the
 * class. Each Ask fills a Qt dialog from the properties and writes the choice back only after
 * acceptance, so cancelling leaves them as they were. Opening and saving share AskForFile, and a
 * proxy model supplies the Turkish texts in the file list.
 */
#include "platform/controls/dialogs.h"

#include <QApplication>
#include <QDateTime>
#include <QFileDialog>
#include <QFileSystemModel>
#include <QFontDialog>
#include <QHeaderView>
#include <QIdentityProxyModel>
#include <QRegularExpression>
#include <QScopeGuard>
#include <QTreeView>

#include "platform/components/guarded.h"
#include "platform/controls/dialog_answers.h"
#include "platform/controls/font.h"

namespace {

const ClassRegistration<TOpenDialog> openDialog;
const ClassRegistration<TSaveDialog> saveDialog;
const ClassRegistration<TFolderDialog> folderDialog;
const ClassRegistration<TFontDialog> fontDialog;

// Converts a filter such as "Metin|*.txt;*.csv|Tümü|*.*" into Qt's form.
QStringList NameFilters(const QString& filter) {
    const QStringList parts = filter.split(u'|');
    QStringList filters;
    // Takes names and masks in pairs, so a last name without a mask is dropped. The example above
    // gives "Metin (*.txt *.csv)" and "Tümü (*)".
    for (qsizetype i = 0; i + 1 < parts.size(); i += 2) {
        QString name = parts[i];
        // A name that already lists its masks, such as "Metin (*.txt)", is cut to "Metin", so that
        // they don't appear twice.
        if (const qsizetype patterns = name.indexOf(u'('); patterns >= 0) name = name.first(patterns);
        const QString masks = QString(parts[i + 1]).replace(u"*.*"_s, u"*"_s).replace(u';', u' ');
        filters.append(u"%1 (%2)"_s.arg(name.trimmed(), masks));
    }
    return filters;
}

// Shows the kinds, sizes and dates of files in Turkish. Qt's own dialog writes them in English or in the language of
// the machine.
class TurkishFileList : public QIdentityProxyModel {
public:
    using QIdentityProxyModel::QIdentityProxyModel;

    QVariant data(const QModelIndex& index, int role) const override {
        enum Column { Name, Size, Kind, Date };
        const auto* files = qobject_cast<QFileSystemModel*>(sourceModel());
        // Names, icons and other roles come unchanged from the source model.
        if (!files || role != Qt::DisplayRole || index.column() == Name) return QIdentityProxyModel::data(index, role);
        const QFileInfo file = files->fileInfo(mapToSource(index));
        // Comes before the folder check because folders show their date too, while their size
        // stays empty.
        if (index.column() == Date) return file.lastModified().toString(u"dd.MM.yyyy HH:mm");
        if (file.isDir()) return index.column() == Kind ? u"Klasör"_s : QString();
        if (index.column() == Size)
            return QLocale().formattedDataSize(file.size(), 1, QLocale::DataSizeTraditionalFormat);
        return file.suffix().isEmpty() ? u"Dosya"_s : file.suffix().toUpper() + u" dosyası"_s;
    }
};

class FileDialog : public QFileDialog {
public:
    FileDialog(const QString& title, const QString& folder) : QFileDialog(QApplication::activeWindow(), title, folder) {
        setProxyModel(new TurkishFileList(this));
        const auto* const list = findChild<QTreeView*>();  // null in the dialog of the desktop itself
        if (!list) return;
        list->header()->setStretchLastSection(false);
        list->header()->setSectionResizeMode(QHeaderView::ResizeToContents);
        // The name column takes the width that the other columns leave.
        list->header()->setSectionResizeMode(0, QHeaderView::Stretch);
    }
};

}  // namespace

Event<bool> TCommonDialog::OnModalState;

bool TCommonDialog::Execute() {
    OnModalState(true);
    // Runs on every way out, also when Ask throws. It runs in a destructor, where an escaping
    // exception would end the program, hence Guarded.
    const auto closed = qScopeGuard([] { Guarded([] { OnModalState(false); }); });
    if (DialogAnswers* answers = DialogAnswers::Current()) return answers->Execute(*this);
    return Ask();
}

bool TOpenDialog::AskForFile(bool toSave) {
    FileDialog dialog(Title, InitialDir);
    dialog.setAcceptMode(toSave ? QFileDialog::AcceptSave : QFileDialog::AcceptOpen);
    // Saving must accept a name that doesn't exist yet, whatever the options say.
    dialog.setFileMode(toSave || !(options_ & ofFileMustExist) ? QFileDialog::AnyFile
                       : options_ & ofAllowMultiSelect         ? QFileDialog::ExistingFiles
                                                               : QFileDialog::ExistingFile);
    dialog.setOption(QFileDialog::DontConfirmOverwrite, !(options_ & ofOverwritePrompt));
    dialog.setDefaultSuffix(DefaultExt);
    const QStringList filters = NameFilters(Filter);
    dialog.setNameFilters(filters);
    if (FilterIndex > 0 && FilterIndex <= filters.size()) dialog.selectNameFilter(filters[FilterIndex - 1]);
    // A file name that was typed without an extension gets that of the chosen file type.
    const auto followKind = [&](const QString& kind) {
        // Takes the first extension of the filter: "Metin (*.txt *.csv)" gives "txt". "Tümü (*)"
        // gives nothing, so DefaultExt applies.
        const QString ending = kind.section(u"(*."_s, 1).section(QRegularExpression(u"[ )]"_s), 0, 0);
        dialog.setDefaultSuffix(ending.isEmpty() || ending == u"*" ? DefaultExt : ending);
    };
    if (toSave && !DefaultExt.isEmpty()) {
        // The signal reports only later changes, so the filter selected at the start is handled
        // here.
        followKind(dialog.selectedNameFilter());
        QObject::connect(&dialog, &QFileDialog::filterSelected, &dialog, followKind);
    }
    if (!FileName.isEmpty()) dialog.selectFile(FileName);
    if (dialog.exec() != QDialog::Accepted) return false;
    Files = dialog.selectedFiles();
    FileName = Files.value(0);
    // Becomes 0 if the selected filter isn't in the list, for example when Filter is empty.
    FilterIndex = int(filters.indexOf(dialog.selectedNameFilter())) + 1;
    return true;
}

bool TFolderDialog::Ask() {
    FileDialog dialog(Title, Folder);
    dialog.setFileMode(QFileDialog::Directory);
    dialog.setOption(QFileDialog::ShowDirsOnly);
    if (dialog.exec() != QDialog::Accepted) return false;
    Folder = dialog.selectedFiles().value(0);
    return true;
}

TFontDialog::TFontDialog(TComponent* owner) : TCommonDialog(owner), font_(std::make_unique<TFont>()) {}
// Defined here because the header only declares TFont, and unique_ptr needs the complete type to
// delete it.
TFontDialog::~TFontDialog() = default;

bool TFontDialog::Ask() {
    bool accepted = false;
    const QFont chosen = QFontDialog::getFont(&accepted, font_->Drawn(), QApplication::activeWindow());
    if (!accepted) return false;
    font_->InheritFrom(chosen);
    // A larger choice is reduced without a message: with a limit of 12, size 20 becomes 12.
    if (MaxFontSize && font_->Size() > MaxFontSize) font_->SetSize(MaxFontSize);
    return true;
}

#include "moc_dialogs.cpp"
