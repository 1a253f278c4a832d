/*
 * Checks loading, finding and unloading with offered libraries and with a real shared library, and
 * the reading of a file version. The real one is the C++ runtime's own mathematics code, linked
 * into a temporary folder under another name, so no library has to be built for the test.
 */
#include "platform/libraries/outside_libraries.h"

#include <gtest/gtest.h>

#include <QFile>
#include <cmath>

#include "platform/libraries/library_file.h"
#include "platform/runtime/exceptions.h"
#include "tests/support/printers.h"
#include "tests/support/temporary_home.h"

// Puts the mark into the test program itself; the last test finds that file through the address of
// this text.
FILE_VERSION("9.0.47.2");

TEST(OutsideLibraries, MissingLibraryHasNoHandle) {
    QString reason;
    EXPECT_EQ(LoadOutsideLibrary(u"C:\\Ortak\\Yok.DLL"_s, &reason), 0);
    // The message names the path as the caller wrote it, with its backslashes.
    EXPECT_EQ(reason, u"Dosya bulunamadı: C:\\Ortak\\Yok.DLL");
    EXPECT_FALSE(FindExport<void()>(0, "RCall"));
    EXPECT_FALSE(UnloadOutsideLibrary(0));
}

TEST(OutsideLibraries, OfferedLibraryReplacesFileOfSameName) {
    OfferedLibrary help(u"PlumoDLL.DLL"_s);
    help.Export<int(QString)>("ShowZelMesaj", [](const QString& text) { return int(text.size()); });
    // Another folder and other capitals than in the constructor above still lead to the offered
    // library.
    const LibraryHandle library = LoadOutsideLibrary(u"C:\\Ortak64\\plumodll.dll"_s);
    EXPECT_GE(library, 32);
    EXPECT_EQ(OutsideLibraryPath(library), u"C:\\Ortak64\\plumodll.dll");

    // The function returns the length of its text, and "evet" has four letters.
    EXPECT_EQ(FindExport<int(QString)>(library, "ShowZelMesaj")(u"evet"_s), 4);
    EXPECT_FALSE(FindExport<int(QString)>(library, "ShowZelvarHelp"));
    // The name exists but the stored function has another signature, which raises an error,
    // whereas an unknown name gives an empty function.
    EXPECT_THROW(FindExport<int(int)>(library, "ShowZelMesaj"), EOSError);

    EXPECT_TRUE(UnloadOutsideLibrary(library));
    EXPECT_FALSE(UnloadOutsideLibrary(library));
    // The offered library still exists here, but its handle no longer does.
    EXPECT_FALSE(FindExport<int(QString)>(library, "ShowZelMesaj"));
}

TEST(OutsideLibraries, ExceptionOfLibraryReachesCaller) {
    OfferedLibrary cards(u"Sorvik.DLL"_s);
    cards.Export<void()>("SabitKartAc", [] { throw EZeroDivide(u"kart"_s); });
    const LibraryHandle library = LoadOutsideLibrary(u"Sorvik.DLL"_s);
    EXPECT_THROW(FindExport<void()>(library, "SabitKartAc")(), EZeroDivide);
    UnloadOutsideLibrary(library);
}

TEST(OutsideLibraries, SharedLibraryIsFoundIgnoringCaseOfItsName) {
    const TemporaryHome home;
    // std::cos is overloaded, so the cast picks the version for double, whose address then leads
    // to the library's file.
    const auto cosine = static_cast<double (*)(double)>(std::cos);
    ASSERT_TRUE(QFile::link(LibraryFileOf(reinterpret_cast<const void*>(cosine)), home.FilePath(u"Hesap.DLL"_s)));
    const LibraryHandle library = LoadOutsideLibrary(home.FilePath(u"HESAP.dll"_s).replace(u'/', u'\\'));
    ASSERT_GE(library, 32);
    // The cosine of 0 is exactly 1, so comparing without a tolerance works.
    EXPECT_EQ(FindExport<double(double)>(library, "cos")(0), 1);
    EXPECT_FALSE(FindExport<double(double)>(library, "kosinus"));
    UnloadOutsideLibrary(library);

    // This file is found on disk but isn't a library, so the reason comes from QLibrary and not
    // from the search.
    QFile text(home.FilePath(u"Metin.DLL"_s));
    ASSERT_TRUE(text.open(QIODevice::WriteOnly) && text.write("no library") > 0);
    text.close();
    QString reason;
    EXPECT_EQ(LoadOutsideLibrary(text.fileName(), &reason), 0);
    EXPECT_FALSE(reason.isEmpty());
}

TEST(LibraryFile, FileVersionIsReadFromLibrary) {
    const QString own = LibraryFileOf(fileVersion);
    EXPECT_EQ(FileVersionOf(own), (FileVersion{9, 0, 47, 2}));
    // A file without the mark and a file that can't be opened give the same four zeros.
    EXPECT_EQ(FileVersionOf(u"README.md"_s), FileVersion{});
    EXPECT_EQ(FileVersionOf(u"yok.dll"_s), FileVersion{});
}
