#pragma once

#include <QStringList>

#include "platform/libraries/outside_libraries.h"

class TImageList;

// Copies images from the suite's library of menu images. The library stays loaded as long as this object exists.
// Without it there are no names, and nothing is inserted.
class TPngLoadHelper {
public:
    // Collects the names of the images whose part before the first "_" equals the filter.
    explicit TPngLoadHelper(const QString& AResFilter);
    ~TPngLoadHelper();
    TPngLoadHelper(const TPngLoadHelper&) = delete;
    TPngLoadHelper& operator=(const TPngLoadHelper&) = delete;

    QStringList ResourceNameList;
    const QString ResourceNameFilter;
    void ClearResourceNameList() { ResourceNameList.clear(); }

    // Insert the named image, or all collected ones. They return the index of the last new image, or -1 for none, and
    // raise an error for an unknown name.
    int InsertImageToImgListFromResource(TImageList& AImglist, const QString& AResname) const;
    int InsertImageToImgListFromResource(TImageList& AImglist) const;

private:
    void CollectResourceNames();

    const LibraryHandle FResourceHandle;
};

// The images of the programs in the desktop's menu. Each image has a code of four digits. Only for the window thread.
class TZelvarMenuImageManager {
public:
    static void InitLoad();
    static void FillImageList(TImageList& imgList);
    static int InsertImageToImgListFromResource(TImageList& AImglist, const QString& AResname);

    // Returns the image code of a program; program -1 is the module's own item. Without a code it returns the hint, or
    // "0000" if that is empty.
    static QString GetImageKod(int Amodulno, int AprogramNo, const QString& AMenuHint, bool AHasChildMenu);
    static int GetImageIndex(const QString& ImageKod);  // in the list that was filled last; 0 if it isn't there
    // Gives a program an image code, unless it already has one.
    static void AddToImageList(int AZelvarProgram, int Amodulno, int AprogramNo, const QString& ImageKod);

    static void FillWidgetImageList();
    static int GetWidgetImageIndex(const QString& widgetClassName);
};
