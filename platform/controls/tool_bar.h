/*
 * Declares a tool bar that holds an image list and buttons that hold an index into it. ShowImage
 * is private, and the bar reaches it as a friend when its own settings change.
 */
#pragma once

#include "platform/controls/speed_button.h"
#include "platform/controls/win_control.h"

class TImageList;

// A button of a tool bar. Its picture comes from the bar's Images. With the style tbsSeparator it is only a gap.
class TToolButton : public TSpeedButton {
    Q_OBJECT
    Q_PROPERTY(int ImageIndex READ ImageIndex WRITE SetImageIndex)
    Q_PROPERTY(TToolButtonStyle Style READ Style WRITE SetStyle)

public:
    // tbsCheck makes the button checkable. tbsSeparator disables it and gives it a fixed small
    // size.
    enum TToolButtonStyle { tbsButton, tbsCheck, tbsDropDown, tbsSeparator };
    Q_ENUM(TToolButtonStyle)

    explicit TToolButton(TComponent* owner = nullptr);

    int ImageIndex() const { return imageIndex_; }
    void SetImageIndex(int index);
    TToolButtonStyle Style() const { return style_; }
    void SetStyle(TToolButtonStyle style);

protected:
    QSize PreferredSize() const override;

private:
    friend class TToolBar;
    void ShowImage();

    int imageIndex_ = -1;
    TToolButtonStyle style_ = tbsButton;
};

// Other controls may stand in the bar too, since ShowImages skips whatever isn't a TToolButton.
class TToolBar : public TWinControl {
    Q_OBJECT
    Q_PROPERTY(TImageList* Images READ Images WRITE SetImages)
    Q_PROPERTY(bool ShowCaptions READ ShowCaptions WRITE SetShowCaptions)

public:
    explicit TToolBar(TComponent* owner = nullptr);

    TImageList* Images() const { return images_; }
    void SetImages(TImageList* images);
    bool ShowCaptions() const { return showCaptions_; }
    void SetShowCaptions(bool show);

protected:
    void ControlAdded(TControl& control) override;
    void Notification(TComponent* component, Operation operation) override;

private:
    void ShowImages();

    // Not owned. Notification sets it to null when the list is removed, so that ShowImage never
    // asks a deleted list.
    TImageList* images_ = nullptr;
    bool showCaptions_ = false;
};
