/*
 * Offers a library of menu images and also contains the code that loads it and assigns the images
 * to programs. A menu item's numbers are turned into an image code, and the code into a position
 * in the image list. The tables for this are shared by the whole program and have no lock. Image
 * positions are known only after FillImageList, and widget positions only after
 * FillWidgetImageList.
 */
#include "framework/forms/menu_images.h"

#include <QHash>
#include <QImage>

#include "framework/controls/resource_images.h"
#include "framework/foundation/basis_class.h"
#include "framework/foundation/library_slots.h"
#include "framework/foundation/thread_session.h"
#include "platform/controls/image_list.h"

namespace {

const QString LibraryFile = u"ZelvarMenuRc.DLL"_s;
const QString MenuImages = u"ZELVARMENURED"_s;
constexpr int CodeLength = 4;
constexpr int PayrollModule = 301;

struct MenuImage {
    QStringView code;
    QStringView glyph;
    QStringView programs;  // programs of the payroll; "12-17" means 12 to 17
};
// The order of the rows becomes the order of the image list. "0000" must stay first, because an
// unknown code is looked up as position 0 and so shows its image. A row without programs can still
// be reached by its code. If a program stood in two rows, the later one would win.
constexpr MenuImage Images[] = {
    {u"0000", u"openfile", u""},
    {u"0004", u"addlist", u"12-17 19-20 27 67 71 190 193 225 232 235"},
    {u"0005", u"ledger", u"44 49-52"},
    {u"0045", u"dataimport", u"68 72"},
    {u"0047", u"exporttxt", u"69-70 251"},
    {u"0049", u"branch", u"9-10 75"},
    {u"0050", u"copy", u"76 115"},
    {u"0051", u"refresh", u"77"},
    {u"0052", u"order", u"78-79 228"},
    {u"0138", u"info", u"1"},
    {u"0141", u"openweb", u"253-256"},
    {u"0153", u"exportdoc", u"59 63-64"},
    {u"0213", u"showreport", u""},
    {u"0244", u"invprocess", u"57-58 60"},
    {u"0256", u"form", u""},
    {u"0257", u"user", u"2-8 11 18 21-23 45 80 207-208 219-220 231 241 262"},
    {u"0258", u"edit", u"24-26 42 46 111-114 194 201 206 210 238 247 263"},
    {u"0259", u"run", u"43 110 116 202"},
    {u"0260", u"process",
     u"54 117-118 122-137 186 191-192 195-196 198 203 209 211-218 223 226 239 242 249-250 252 257-258"},
    {u"0261", u"report",
     u"61-62 140-143 146-152 155-160 164-169 172-174 177-180 183-185 197 199-200 204-205 221-222 227 229-230 233 "
     "236-237 240 243-246 248 259-261 265-266 268-271"},
    {u"0262", u"print", u"224"},
    {u"0263", u"datavisualization", u"234"},
};

QHash<QString, QString> imageCodes;  // by the key that MakeImageCodeKey builds
QHash<QString, int> imageIndexes, widgetIndexes;

// The "#" keeps the numbers apart: without it, module 1 with program 23 and module 12 with program
// 3 would share a key.
QString MakeImageCodeKey(int product, int module, int program) {
    return u"%1#%2#%3"_s.arg(QString::number(product), QString::number(module), QString::number(program));
}

void FillImageCodeTable() {
    imageCodes.insert(MakeImageCodeKey(npMirvalen, PayrollModule, -1), u"0256"_s);
    for (const MenuImage& image : Images)
        for (const QStringView range : image.programs.split(u' ', Qt::SkipEmptyParts)) {
            // "12-17" gives two ends and six entries. A single number such as "27" is both the
            // first and the last part, so the loop runs once.
            const auto ends = range.split(u'-');
            for (int program = ends.front().toInt(); program <= ends.back().toInt(); ++program)
                imageCodes.insert(MakeImageCodeKey(npMirvalen, PayrollModule, program), image.code.toString());
        }
}

QString NameOf(const MenuImage& image) { return MenuImages + u'_' + image.code.toString(); }

// The library of menu images. They are the same images as on buttons.
const struct MenuImageLibrary : OfferedLibrary {
    MenuImageLibrary() : OfferedLibrary(LibraryFile) {
        Export<QStringList()>("Names", [] {
            QStringList names;
            for (const MenuImage& image : Images) names.append(NameOf(image));
            return names;
        });
        // Builds the button image's name from the glyph, so "copy" becomes "PNGcopy_16". An
        // unknown name gives a null image, which the loader turns into an exception.
        Export<QImage(QString)>("Image", [](const QString& name) {
            for (const MenuImage& image : Images)
                if (NameOf(image) == name) return ZelvarResourceObj().GetBitMap(u"PNG%1_16"_s.arg(image.glyph)).Image();
            return QImage();
        });
    }
} library;

}  // namespace

TPngLoadHelper::TPngLoadHelper(const QString& AResFilter)
    : ResourceNameFilter(AResFilter), FResourceHandle(LoadDll(CommonLibraryPath(LibraryFile))) {
    CollectResourceNames();
}

TPngLoadHelper::~TPngLoadHelper() {
    // The handle is null if the library could not be loaded. Copying is forbidden in the class, so
    // a handle is released once.
    if (FResourceHandle) UnloadOutsideLibrary(FResourceHandle);
}

void TPngLoadHelper::CollectResourceNames() {
    const auto names = FindExport<QStringList()>(FResourceHandle, "Names");
    // An empty filter collects nothing, which suits a loader that is made for one named image.
    if (!names || ResourceNameFilter.isEmpty()) return;
    // "ZELVARMENURED_0045" passes the filter "ZELVARMENURED". A name without "_" is tested
    // separately, because section would return it whole.
    for (const QString& name : names())
        if (name.contains(u'_') && name.section(u'_', 0, 0) == ResourceNameFilter) ResourceNameList.append(name);
}

int TPngLoadHelper::InsertImageToImgListFromResource(TImageList& AImglist, const QString& AResname) const {
    const auto load = FindExport<QImage(QString)>(FResourceHandle, "Image");
    if (!load) return -1;
    const QImage image = load(AResname);
    if (image.isNull()) throw Exception(u" ResourceId not found "_s + AResname);
    return AImglist.Add(TBitmap(image));
}

int TPngLoadHelper::InsertImageToImgListFromResource(TImageList& AImglist) const {
    int last = -1;
    // An exception for one name ends the loop, and the images added before it stay in the list.
    for (const QString& name : ResourceNameList) last = InsertImageToImgListFromResource(AImglist, name);
    return last;
}

// The static variable makes the table fill only once, however often this is called.
void TZelvarMenuImageManager::InitLoad() { [[maybe_unused]] static const bool filled = (FillImageCodeTable(), true); }

void TZelvarMenuImageManager::FillImageList(TImageList& imgList) {
    InitLoad();
    const TPngLoadHelper loader(MenuImages);
    // List and table are emptied together. The images then start at position 0 in the order of the
    // names, so the loop counter below is also the image's position. The last four characters of a
    // name are its code.
    imgList.Clear();
    imageIndexes.clear();
    loader.InsertImageToImgListFromResource(imgList);
    for (int i = 0; i < loader.ResourceNameList.size(); ++i)
        imageIndexes.insert(loader.ResourceNameList[i].right(CodeLength), i);
}

int TZelvarMenuImageManager::InsertImageToImgListFromResource(TImageList& AImglist, const QString& AResname) {
    return TPngLoadHelper({}).InsertImageToImgListFromResource(AImglist, AResname);
}

QString TZelvarMenuImageManager::GetImageKod(int Amodulno, int AprogramNo, const QString& AMenuHint,
                                             bool AHasChildMenu) {
    InitLoad();
    // Only the lowest seven bits of the product number count here, so 130 is looked up as 2. A
    // code added through AddToImageList is found only under a product number below 128.
    const QString key = MakeImageCodeKey(Session().ZelvarPrg() & 0x7F, Amodulno, AprogramNo);
    // A module item with a submenu skips the table. The payroll's own item thus gets "0256" only
    // without children, and otherwise the hint or "0000".
    const QString code = AprogramNo == -1 && AHasChildMenu ? QString() : imageCodes.value(key);
    return !code.isEmpty() ? code : !AMenuHint.isEmpty() ? AMenuHint : u"0000"_s;
}

int TZelvarMenuImageManager::GetImageIndex(const QString& ImageKod) { return imageIndexes.value(ImageKod); }

void TZelvarMenuImageManager::AddToImageList(int AZelvarProgram, int Amodulno, int AprogramNo,
                                             const QString& ImageKod) {
    // The built-in codes must be in the table first, so that the test below lets them win over an
    // added one.
    InitLoad();
    if (const QString key = MakeImageCodeKey(AZelvarProgram, Amodulno, AprogramNo); !imageCodes.contains(key))
        imageCodes.insert(key, ImageKod);
}

void TZelvarMenuImageManager::FillWidgetImageList() {
    const QString classes =
        u"TMenuSearchWidget TfrmIstekCevap TDesktopRssWidget TfrmTRHarita TfrmAcikIsGoster TFrmSMS3Sender "
        "TSPCIzlemeForm TFrmCalculator TFrmNotes TFrmDovizWid TFrmWidgetWeather TfrmLogW TfrmWidgetNotification "
        "TfrmWidgetIM TFrmReminderWid TfrmTasks TfrmDashBoardWidget TfrmProjectWidget TfrmCekSenetWidget TfrmLastForms "
        "TfrmTaskManager TfrmCarbonFootprint TfrmTahsilatOdemeWidget TfrmVideoList"_s;
    int index = 0;
    // Counting starts at 1, which leaves 0 for an unknown class. A name inserted in the middle
    // would shift the numbers of all names after it.
    for (const QString& name : classes.split(u' ')) widgetIndexes.insert(name, ++index);
}

int TZelvarMenuImageManager::GetWidgetImageIndex(const QString& widgetClassName) {
    return widgetIndexes.value(widgetClassName);
}
