/*
 * Tests saving and printing with a document of 200 pages that runs a hook before it builds each
 * page. Through this hook the tests cancel the work, free disk space or raise EAbort while a PDF
 * is being written. qpdf reads the saved files back, and SpooledJobs shows what would have been
 * printed.
 */
#include "platform/printing/print_output.h"

#include <gtest/gtest.h>
#include <qpdf/qpdf-c.h>

#include <QApplication>
#include <QDir>
#include <QPushButton>
#include <QTemporaryDir>
#include <QThread>

#include "platform/services/whole_file.h"
#include "tests/support/full_disk.h"
#include "tests/support/spooled_jobs.h"

namespace {

struct LongDocument : PrintDocument {
    int PageCount() const override { return 200; }
    Page PageAt(int index) const override {
        beforePage(index);
        Page page;
        // The numbers depend on the page, so contents of different pages can be told apart: row 2
        // shows 14 on page index 7.
        for (int row = 0; row < 20; ++row)
            page.texts.push_back({QRectF(50, 50 + 20 * row, 300, 20), u"Ücret %1"_s.arg(index * row)});
        return page;
    }

    std::function<void(int)> beforePage = [](int) {};
};

// The drawing commands of each page in the file.
QList<QByteArray> PageContentsOf(const QString& path) {
    qpdf_data file = qpdf_init();
    qpdf_read(file, QFile::encodeName(path).constData(), nullptr);
    QList<QByteArray> drawings;
    for (int page = 0; page < qpdf_get_num_pages(file); ++page) {
        unsigned char* bytes = nullptr;
        size_t size = 0;
        qpdf_oh_get_page_content_data(file, qpdf_get_page_n(file, size_t(page)), &bytes, &size);
        // QByteArray copies the bytes, so qpdf's buffer can be freed right after.
        drawings.append({reinterpret_cast<char*>(bytes), qsizetype(size)});
        free(bytes);
    }
    qpdf_cleanup(&file);
    return drawings;
}

TEST(Pdf, SinglePageFileHoldsOnlyItsPageAndFont) {
    const QTemporaryDir folder;
    const LongDocument document;
    WritePdf(document, folder.filePath(u"all.pdf"_s));
    const QList<QByteArray> drawings = PageContentsOf(folder.filePath(u"all.pdf"_s));
    QStringList files;
    for (int page = 0; page < document.PageCount(); ++page) files.append(folder.filePath(u"%1.pdf"_s.arg(page)));
    WritePagesAsPdfs(document, files);

    // The first page, one in between and the last, to catch an index that is off by one.
    for (const int page : {0, 7, 199}) {
        EXPECT_EQ(PageContentsOf(files[page]), QList{drawings.at(page)}) << page;
        const QByteArray bytes = ReadWholeFile(files[page]);
        // One page and one embedded font in the raw bytes show that nothing of the other 199 pages
        // came along.
        EXPECT_EQ(bytes.count("/Contents"), 1);
        EXPECT_EQ(bytes.count("/FontFile"), 1);
    }
}

TEST(LongPrint, PrintsNothingWhenUserCancelsProgress) {
    // The user can give up with the button of the progress window or by closing that window.
    const std::function<void(QWidget&)> ways[] = {
        [](QWidget& window) { window.findChild<QPushButton*>()->click(); },
        [](QWidget& window) { window.close(); },
    };
    for (const auto& giveUp : ways) {
        SpooledJobs spooler;
        LongDocument document;
        int last = 0;
        document.beforePage = [&](int page) {
            last = page;
            if (QWidget* window = QApplication::activeModalWidget())
                giveUp(*window);
            else
                QThread::msleep(20);
        };
        EXPECT_FALSE(Print(document));
        // The last requested index stays below 199, so the work really stopped early.
        EXPECT_LT(last, document.PageCount() - 1);
        EXPECT_TRUE(spooler.Jobs.empty());
        EXPECT_EQ(QApplication::activeModalWidget(), nullptr);
    }
}

TEST(Pdf, FailedWriteKeepsOldFile) {
    const QTemporaryDir folder;
    const QString path = folder.filePath(u"Bordrolar.pdf"_s);
    LongDocument document;
    WritePdf(document, path);
    // The size of a complete file, from which the limits below are derived.
    const auto size = rlim_t(QFileInfo(path).size());
    WriteWholeFile(path, "eski");

    constexpr int never = -1;
    const struct {
        rlim_t room;
        int freedAtPage;
    } cases[] = {{0, never}, {size / 2, never}, {size - 1, never}, {size / 4, 150}};
    for (const auto& each : cases) {
        std::optional<FullDisk> disk(each.room);
        document.beforePage = [&](int page) {
            if (page == each.freedAtPage) disk.reset();
        };
        bool refused = false;
        try {
            WritePdf(document, path);
        } catch (const EStreamError&) {
            refused = true;
        }
        // The limit is lifted before the checks, so that it can't disturb them or the next case.
        disk.reset();
        EXPECT_TRUE(refused) << each.room;
    }
    document.beforePage = [](int page) {
        if (page == 150) Abort();
    };
    EXPECT_THROW(WritePdf(document, path), EAbort);

    // Hidden files are listed too, so a leftover temporary file would be noticed.
    EXPECT_EQ(QDir(folder.path()).entryList(QDir::Files | QDir::Hidden), QStringList{u"Bordrolar.pdf"_s});
    EXPECT_EQ(ReadWholeFile(path), "eski");
}

}  // namespace
