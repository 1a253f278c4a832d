/*
 * Tests how the attachment panel TZelImage adds, shows, opens and deletes the files of a record,
 * and how panels and forms take dropped files. The fixture writes a small picture and a tiny PDF
 * to a temporary folder and points the panel at record 01_1001. The tests then click the panel's
 * buttons and read the result back with ReadAttachments or from opened_, which collects the
 * documents that were opened. Answers to windows are queued in user_ before the click that shows
 * them.
 */
#include <QApplication>
#include <QDirIterator>
#include <QDropEvent>
#include <QImage>
#include <QMimeData>
#include <QTemporaryDir>
#include <QWidget>

#include "framework/controls/zel_image.h"
#include "framework/data/xquery.h"
#include "framework/forms/tests/base_form_fixture.h"
#include "framework/foundation/folders.h"
#include "framework/foundation/sql_dialect.h"
#include "platform/controls/shapes.h"
#include "tests/support/opened_documents.h"

namespace {

// Drops files on a control, from a sender that prefers to move them. Returns the action that the sender is told.
Qt::DropAction DropFiles(TControl& target, const QStringList& files) {
    QList<QUrl> urls;
    for (const QString& file : files) urls.append(QUrl::fromLocalFile(file));
    QMimeData data;
    data.setUrls(urls);
    // With Shift held and both actions offered, Qt proposes a move. A result of CopyAction
    // therefore shows that the target chose it.
    QDragEnterEvent enter({}, Qt::CopyAction | Qt::MoveAction, &data, Qt::LeftButton, Qt::ShiftModifier);
    QDropEvent drop({}, enter.possibleActions(), &data, Qt::LeftButton, Qt::ShiftModifier);
    QApplication::sendEvent(target.Widget(), &enter);
    // A target that refuses the drag never gets the drop, as with a real mouse.
    if (!enter.isAccepted()) return Qt::IgnoreAction;
    QApplication::sendEvent(target.Widget(), &drop);
    return drop.dropAction();
}

class Attachments : public BaseForm {
protected:
    // The files are made to be recognised later: the picture is 4 pixels wide and the PDF holds
    // just "%PDF". The PDF is flushed and closed when `letter` goes out of scope, before a test
    // reads it.
    Attachments() {
        Open([this](TBasisZelForm& form) { panel_ = Add<TZelImage>(form); });
        panel_->SetTableType(TZelImage::ttPersonel);
        panel_->SetCode(u"01_1001"_s);
        QImage photo(4, 3, QImage::Format_RGB32);
        photo.fill(Qt::red);
        photo.save(folder_.filePath(u"scan.PNG"_s), "PNG");
        QFile letter(folder_.filePath(u"sözleşme.pdf"_s));
        letter.open(QIODevice::WriteOnly);
        letter.write("%PDF");
    }
    void Click(TZelImage::Button button) { panel_->GetButton(button)->Click(); }
    // A missing file reads as empty, so a comparison with "%PDF" fails as a normal expectation.
    static QByteArray Read(const QString& path) {
        QFile file(path);
        return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    }

    QTemporaryDir folder_;
    OpenedDocuments opened_;
    TZelImage* panel_;
};

TEST_F(Attachments, AreAddedShownOpenedAndDeleted) {
    QStringList previewed;
    panel_->OnImagePreview = [&](TObject*, int, const QString& file, const QString&) { previewed.append(file); };
    panel_->AddFile(folder_.filePath(u"scan.PNG"_s));
    EXPECT_EQ(panel_->Picture()->Width(), 4);
    Click(TZelImage::First);
    EXPECT_EQ(previewed, QStringList{u"scan.PNG"_s});
    panel_->AddFile(folder_.filePath(u"sözleşme.pdf"_s));
    Click(TZelImage::Open);
    ASSERT_EQ(opened_.targets.size(), 1);
    EXPECT_EQ(Read(opened_.targets[0]), "%PDF");

    // The form answer is for the List window, where Return accepts the selected line. The two box
    // answers go to the two Delete clicks in order: the first refuses and leaves 2 attachments,
    // the second deletes the picture and leaves the letter.
    user_.Form([](TForm&) { Press("Return"); }).Box(mrNo).Box(mrYes);
    Click(TZelImage::List);
    Click(TZelImage::Delete);
    EXPECT_EQ(ReadAttachments(TZelImage::ttPersonel, u"01_1001"_s).size(), 2u);
    Click(TZelImage::Delete);
    const std::vector<Attachment> left = ReadAttachments(TZelImage::ttPersonel, u"01_1001"_s);
    ASSERT_EQ(left.size(), 1u);
    EXPECT_EQ(left[0].file, u"sözleşme.pdf"_s);
}

TEST_F(Attachments, PickingAFileAsksForItsDescription) {
    // Runs one button with the file dialog and the description window, and returns the stored
    // description, or "-" if nothing is stored.
    const auto pick = [&](TZelImage::Button button, const char* key) {
        user_
            .Dialog([&](TCommonDialog& dialog) {
                dynamic_cast<TOpenDialog&>(dialog).FileName = folder_.filePath(u"sözleşme.pdf"_s);
                return true;
            })
            .Form([key](TForm&) {
                // End puts the cursor behind the text already there, so Change turns the stored
                // "Ek" into "EkEk".
                Press("End");
                Type(u"Ek"_s);
                Press(key);
            });
        Click(button);
        const std::vector<Attachment> stored = ReadAttachments(TZelImage::ttPersonel, u"01_1001"_s);
        return stored.empty() ? u"-"_s : stored.front().description;
    };
    EXPECT_EQ(pick(TZelImage::Add, "Esc"), u"-");
    EXPECT_EQ(pick(TZelImage::Add, "Return"), u"Ek");
    EXPECT_EQ(pick(TZelImage::Change, "Return"), u"EkEk");
}

// A sender told that the files were moved may delete its originals, so the panel has to report a
// copy even when a move is proposed.
TEST_F(Attachments, DroppedFilesAreCopiedNeverMoved) {
    EXPECT_EQ(DropFiles(*panel_, {folder_.filePath(u"scan.PNG"_s), folder_.filePath(u"sözleşme.pdf"_s)}),
              Qt::CopyAction);
    EXPECT_EQ(ReadAttachments(TZelImage::ttPersonel, u"01_1001"_s).size(), 2u);
}

TEST_F(Attachments, FormAcceptsDroppedFilesOnlyWithImportEnabled) {
    struct TImportForm : TTestForm {
        using TTestForm::TTestForm;
        void DataImportWizardShow(const QString& file) override { files.append(file); }
        QStringList files;
    };
    company_->OnayliVer().SetMajor(10);
    const std::unique_ptr<TImportForm> form(CreateComponent<TImportForm>());
    form->Show();
    // The middle path has 1 + 519 = 520 characters and must be left out. The others must arrive in
    // the order of the drop, b before a.
    const QStringList files = {u"/b.xlsx"_s, u'/' + QString(519, u'x'), u"/a.xlsx"_s};
    EXPECT_EQ(DropFiles(*form, files), Qt::IgnoreAction);
    form->SetEnableDragDropExcelImport(true);
    DropFiles(*form, files);
    // The list would also show files from the first drop, so this proves that nothing came through
    // while import was disabled.
    EXPECT_EQ(form->files, (QStringList{files[0], files[2]}));
}

TEST_F(Attachments, ALargePhotographDoesNotPushTheButtonsOffThePage) {
    QImage photo(1200, 1600, QImage::Format_RGB32);
    photo.fill(Qt::red);
    photo.save(folder_.filePath(u"vesikalık.png"_s));
    const QSize empty = panel_->WantedSize();
    panel_->AddFile(folder_.filePath(u"vesikalık.png"_s));
    // The picture is loaded at its full height, so the unchanged wanted size is not due to a
    // picture that failed to load.
    ASSERT_EQ(panel_->Picture()->Height(), 1600);
    EXPECT_EQ(panel_->WantedSize(), empty);
}

TEST_F(Attachments, APictureAtFullSizeDoesNotCoverTheNextRecord) {
    panel_->AddFile(folder_.filePath(u"scan.PNG"_s));
    TControl* picture = nullptr;
    for (int i = 0; i < panel_->ComponentCount(); ++i)
        if (auto* const image = dynamic_cast<TImage*>(panel_->Component(i))) picture = image;
    // The double click makes the panel fill its parent. Changing to another record has to undo
    // that.
    DoubleClickAt(*picture, 5, 5);
    EXPECT_EQ(panel_->Align(), TControl::alClient);
    panel_->SetCode(u"01_1002"_s);
    EXPECT_NE(panel_->Align(), TControl::alClient);
}

TEST_F(Attachments, UnreadablePictureIsShownAsADocument) {
    // A PDF under a picture's name: the extension promises an image that cannot be decoded.
    QFile::copy(folder_.filePath(u"sözleşme.pdf"_s), folder_.filePath(u"bozuk.jpg"_s));
    panel_->AddFile(folder_.filePath(u"scan.PNG"_s));
    panel_->AddFile(folder_.filePath(u"bozuk.jpg"_s));
    // The 4 pixel wide picture added before must not stay on view as if it were this file.
    EXPECT_NE(panel_->Picture()->Width(), 4);
    Click(TZelImage::Open);
    ASSERT_EQ(opened_.targets.size(), 1);
    EXPECT_EQ(Read(opened_.targets[0]), "%PDF");
}

TEST_F(Attachments, ProgramFilesAreNeverOpened) {
    panel_->AddFile(folder_.filePath(u"sözleşme.pdf"_s));
    const auto open = [&](const QString& storedName) {
        // Puts the name straight into the table, past any check made when a file is added. Going
        // through an empty code makes the return to 01_1001 a change of record, so the new name is
        // read.
        TXQuery(nullptr).Execute(u"UPDATE EVRAK SET DOSYAADI="_s + QuotedSQLStr(storedName));
        panel_->SetCode({});
        panel_->SetCode(u"01_1001"_s);
        Click(TZelImage::Open);
    };
    // The names cover capitals, a double extension, a path upwards and a directory that looks like
    // a PDF.
    for (const QString& name : {u"x.sh"_s, u"y.EXE"_s, u"z.desktop"_s, u"../x.sh"_s, u"a.pdf.bat"_s, u"a.pdf/x"_s}) {
        user_.Box(mrNo);
        open(name);
    }
    EXPECT_TRUE(opened_.targets.isEmpty());
    // Searches from the parent of the temporary folder, where "../x.sh" would have ended up if the
    // path had been followed.
    EXPECT_FALSE(
        QDirIterator(GetTempFolder() + u".."_s, {u"x.sh"_s}, QDir::Files, QDirIterator::Subdirectories).hasNext());

    user_.Box(mrYes).Dialog([&](TCommonDialog& dialog) {
        QString& name = dynamic_cast<TSaveDialog&>(dialog).FileName;
        // The proposed name is joined to folder_ as it is. Had it kept its "../", the file would
        // land outside and the check of folder_ below would fail.
        name = folder_.filePath(name);
        return true;
    });
    open(u"../x.sh"_s);
    EXPECT_EQ(Read(folder_.filePath(u"x.sh"_s)), "%PDF");
    open(u"..\\..\\a.pdf"_s);
    // value(0) gives an empty string if nothing was opened, so the check fails without an index
    // error.
    EXPECT_TRUE(opened_.targets.value(0).startsWith(GetTempFolder()));
}

}  // namespace
