#pragma once

#include <QWidget>

class CxGridWidget;

// Above the table. Titles are dropped here to group by their columns; a click on one turns its order, its cross takes
// the column out again.
class CxGroupBar : public QWidget {
public:
    explicit CxGroupBar(CxGridWidget& grid);

protected:
    void paintEvent(QPaintEvent*) override;
    void mousePressEvent(QMouseEvent* event) override;

private:
    std::vector<QRect> TitleRects() const;
    CxGridWidget& grid_;
};

// Under the table: the summaries of all rows that the filter leaves.
class CxFooter : public QWidget {
public:
    explicit CxFooter(CxGridWidget& grid);

protected:
    void paintEvent(QPaintEvent*) override;

private:
    CxGridWidget& grid_;
};

// Says why rows are missing, as long as a column is filtered. Its cross brings them all back.
class CxFilterBar : public QWidget {
public:
    explicit CxFilterBar(CxGridWidget& grid);
    QString Text() const;

protected:
    void paintEvent(QPaintEvent*) override;
    void mousePressEvent(QMouseEvent* event) override;

private:
    QRect Cross() const { return QRect(0, 0, height(), height()); }
    CxGridWidget& grid_;
};
