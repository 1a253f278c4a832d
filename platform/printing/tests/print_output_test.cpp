#include "platform/printing/print_output.h"

#include <gtest/gtest.h>

#include <QDir>
#include <QTemporaryDir>

#include "platform/services/whole_file.h"
#include "tests/support/full_disk.h"

namespace {

struct LongDocument : PrintDocument {
    int PageCount() const override { return 200; }
    Page PageAt(int index) const override {
        beforePage(index);
        Page page;
        for (int row = 0; row < 20; ++row)
            page.texts.push_back({QRectF(50, 50 + 20 * row, 300, 20), u"Ücret %1"_s.arg(index * row)});
        return page;
    }

    std::function<void(int)> beforePage = [](int) {};
};

TEST(Pdf, ThatLostAnyByteDoesNotTakeThePlaceOfTheOldFile) {
    const QTemporaryDir folder;
    const QString path = folder.filePath(u"Bordrolar.pdf"_s);
    LongDocument document;
    WritePdf(document, path);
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
        disk.reset();
        EXPECT_TRUE(refused) << each.room;
    }
    document.beforePage = [](int page) {
        if (page == 150) Abort();
    };
    EXPECT_THROW(WritePdf(document, path), EAbort);

    EXPECT_EQ(QDir(folder.path()).entryList(QDir::Files | QDir::Hidden), QStringList{u"Bordrolar.pdf"_s});
    EXPECT_EQ(ReadWholeFile(path), "eski");
}

}  // namespace
