#pragma once

#include "platform/components/collection.h"
#include "platform/controls/win_control.h"
#include "platform/runtime/string_list.h"

class QTreeWidgetItem;
class TImageList;
class TListView;

class TListColumn : public TCollectionItem {
    Q_OBJECT
    Q_PROPERTY(QString Caption READ Caption WRITE SetCaption)
    Q_PROPERTY(int Width READ Width WRITE SetWidth)
    Q_PROPERTY(TControl::TAlignment Alignment READ Alignment WRITE SetAlignment)

public:
    const QString& Caption() const { return caption_; }
    void SetCaption(const QString& caption);
    int Width() const { return width_; }  // 0: as wide as the widest text
    void SetWidth(int width);
    TControl::TAlignment Alignment() const { return alignment_; }
    void SetAlignment(TControl::TAlignment alignment);

private:
    QString caption_;
    int width_ = 0;
    TControl::TAlignment alignment_ = TControl::taLeftJustify;
};

class TListColumns : public TCollectionOf<TListColumn> {
    Q_OBJECT

public:
    explicit TListColumns(TPersistent* owner = nullptr) : TCollectionOf(owner) {}

protected:
    void Update(TCollectionItem* item) override;
};

// A line of a list view.
class TListItem : public TPersistent {
    Q_OBJECT

public:
    ~TListItem() override;

    QString Caption() const;
    void SetCaption(const QString& caption) { SetSubItem(-1, caption); }
    // The texts in the other columns, counted from 0.
    QString SubItem(int index) const;
    void SetSubItem(int index, const QString& text);
    bool Checked() const;
    void SetChecked(bool checked);
    bool Selected() const;
    void SetSelected(bool selected);
    void SetImage(int index);  // an index in the list's SmallImages
    int Index() const;
    TObject* Data = nullptr;  // not owned

private:
    friend class TListView;
    TListItem(TListView& list, QTreeWidgetItem* item);

    TListView& list_;
    QTreeWidgetItem* item_;
};

// A list of lines with columns, perhaps with pictures and boxes to tick. The style vsList hides the column titles.
class TListView : public TWinControl {
    Q_OBJECT
    Q_PROPERTY(TListColumns* Columns READ Columns)
    Q_PROPERTY(TViewStyle ViewStyle READ ViewStyle WRITE SetViewStyle)
    Q_PROPERTY(bool Checkboxes READ Checkboxes WRITE SetCheckboxes)
    Q_PROPERTY(bool MultiSelect READ MultiSelect WRITE SetMultiSelect)
    Q_PROPERTY(TImageList* SmallImages READ SmallImages WRITE SetSmallImages)
    Q_PROPERTY(TNotifyEvent OnChange MEMBER OnChange)

public:
    enum TViewStyle { vsList, vsReport };
    Q_ENUM(TViewStyle)

    explicit TListView(TComponent* owner = nullptr);
    ~TListView() override;

    TListColumns* Columns() { return &columns_; }
    TViewStyle ViewStyle() const;
    void SetViewStyle(TViewStyle style);
    bool Checkboxes() const { return checkboxes_; }
    void SetCheckboxes(bool boxes);
    bool MultiSelect() const;
    void SetMultiSelect(bool multi);
    TImageList* SmallImages() const { return images_; }
    void SetSmallImages(TImageList* images);

    int Count() const;
    TListItem* Item(int index) const;  // raises EListError
    TListItem* Add(const QString& caption = {});
    void Clear();
    TListItem* Selected() const;  // the line that has the keyboard focus, or null

    TNotifyEvent OnChange;  // when the selection or a tick changes

protected:
    void Notification(TComponent* component, Operation operation) override;

private:
    friend class TListColumns;
    friend class TListItem;

    void ShowColumns();

    TListColumns columns_{this};
    TImageList* images_ = nullptr;
    bool checkboxes_ = false;
};
