#pragma once

#include <QStringList>

#include "platform/libraries/outside_libraries.h"

class TImageList;

// Takes images out of the suite's library of menu images, which stays loaded while it lives. Without that library there
// are no names and nothing is inserted.
class TPngLoadHelper {
public:
    // Collects the names that have the filter before their first "_".
    explicit TPngLoadHelper(const QString& AResFilter);
    ~TPngLoadHelper();
    TPngLoadHelper(const TPngLoadHelper&) = delete;
    TPngLoadHelper& operator=(const TPngLoadHelper&) = delete;

    QStringList ResourceNameList;
    const QString ResourceNameFilter;
    void ClearResourceNameList() { ResourceNameList.clear(); }

    // The index of the new image, or of the last of all collected ones; -1 for none. Raises for an unknown name.
    int InsertImageToImgListFromResource(TImageList& AImglist, const QString& AResname) const;
    int InsertImageToImgListFromResource(TImageList& AImglist) const;

private:
    void CollectResourceNames();

    const LibraryHandle FResourceHandle;
};

// Which image a program has in the desktop's menu: by a code of four digits. For the window thread.
class TZelvarMenuImageManager {
public:
    static void InitLoad();
    static void FillImageList(TImageList& imgList);
    static int InsertImageToImgListFromResource(TImageList& AImglist, const QString& AResname);

    // Program -1 is the module's own item. One that the table doesn't know has its hint as code, or "0000".
    static QString GetImageKod(int Amodulno, int AprogramNo, const QString& AMenuHint, bool AHasChildMenu);
    static int GetImageIndex(const QString& ImageKod);  // in the list that was filled last; 0 when it isn't there
    // A program that has a code keeps it.
    static void AddToImageList(int AZelvarProgram, int Amodulno, int AprogramNo, const QString& ImageKod);

    static void FillWidgetImageList();
    static int GetWidgetImageIndex(const QString& widgetClassName);
};
