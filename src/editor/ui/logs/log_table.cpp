/*
 * Supplies the log table with its rows, its level filter and its header. The model takes the whole
 * list at once through set_records() and makes each cell from it on demand. Colour and filter both
 * go by canonical_level(), so different spellings of a level are treated alike. The header doesn't
 * know the filter: it emits filter_requested and paints a dot when told, so whoever calls
 * set_levels() has to call set_filtered() as well.
 */
#include "editor/ui/logs/log_table.h"

#include "editor/core/texts/translation.h"
#include "tarvik/base/text.h"

#include <QColor>
#include <QMouseEvent>
#include <QPainter>
#include <QRegularExpression>

namespace tarvik::editor {

namespace {

constexpr QColor ERROR_COLOUR(220, 50, 50), WARNING_COLOUR(200, 140, 0);
constexpr int DOT = 6, DOT_MARGIN = 4; // px

// "14:05:09.125", of "2025-01-31 14:05:09.125000+01:00"
QString time_of_day(const std::string& time)
{
    // Decimals beyond the third are cut off, not rounded. A text without a time in it is returned
    // whole.
    static const QRegularExpression TIME(R"(\d\d:\d\d:\d\d(\.\d{1,3})?)");
    const QString text = QString::fromStdString(time);
    const QRegularExpressionMatch found = TIME.match(text);
    return found.hasMatch() ? found.captured() : text;
}

QVariant colour_of(const LogRow& record)
{
    // An empty QVariant leaves the row in the view's own text colour.
    const std::string level = canonical_level(record.level);
    if (level == "ERROR")
        return ERROR_COLOUR;
    return level == "WARNING" ? QVariant(WARNING_COLOUR) : QVariant();
}

}

void LogTableModel::set_records(std::vector<LogRow> records)
{
    // The reset makes attached views drop their selection and any indexes into the old rows.
    beginResetModel();
    records_ = std::move(records);
    endResetModel();
}

void LogTableModel::retranslate()
{
    // headerData() translates at each call, so the views only have to be told to ask again.
    Q_EMIT headerDataChanged(Qt::Horizontal, 0, columnCount() - 1);
}

int LogTableModel::rowCount(const QModelIndex& parent) const
{
    // A flat table: a valid parent is a row, and rows have no children.
    return parent.isValid() ? 0 : static_cast<int>(records_.size());
}

QVariant LogTableModel::data(const QModelIndex& index, int role) const
{
    const LogRow& record = records_.at(index.row());
    const auto column = static_cast<LogColumn>(index.column());
    // Answered before the column is looked at, so the whole row has one colour.
    if (role == Qt::ForegroundRole)
        return colour_of(record);
    const bool is_short = role == Qt::DisplayRole;
    if (!is_short && role != Qt::ToolTipRole)
        return {};
    switch (column) {
    case LogColumn::TIME:
        return is_short ? time_of_day(record.time) : QString::fromStdString(record.time);
    case LogColumn::LEVEL:
        return QString::fromStdString(record.level);
    case LogColumn::LOGGER: // "tarvik.core.robot.MouseClick"
        // Section -1 is the last part, "MouseClick"; from section 0 on it is the whole name, for
        // the tooltip.
        return QString::fromStdString(record.logger_name).section('.', is_short ? -1 : 0);
    case LogColumn::MESSAGE:
        return QString::fromStdString(record.summary());
    }
    return {};
}

QVariant LogTableModel::headerData(int section, Qt::Orientation orientation, int role) const
{
    if (orientation != Qt::Horizontal || role != Qt::DisplayRole)
        return QAbstractTableModel::headerData(section, orientation, role);
    switch (static_cast<LogColumn>(section)) {
    case LogColumn::TIME:
        return T("LogDetailView", "Time");
    case LogColumn::LEVEL:
        return T("LogDetailView", "Level");
    case LogColumn::LOGGER:
        return T("LogDetailView", "Logger");
    case LogColumn::MESSAGE:
        return T("LogDetailView", "Message");
    }
    return {};
}

std::string canonical_level(const std::string& level)
{
    // " warn " becomes "WARN" and then "WARNING", while "CRITICAL" isn't in the list and gives an
    // empty text.
    std::string name = ascii_upper(trim(level));
    if (name == "WARN")
        name = "WARNING";
    return std::ranges::find(LOG_LEVELS, name) == std::end(LOG_LEVELS) ? "" : name;
}

void LogLevelFilterProxyModel::set_levels(std::set<std::string> levels)
{
    levels_ = std::move(levels);
    invalidateFilter();
}

bool LogLevelFilterProxyModel::filterAcceptsRow(int row, const QModelIndex&) const
{
    // The cast is unchecked: the source model has to be a LogTableModel.
    const auto& log = static_cast<const LogTableModel&>(*sourceModel());
    const std::string level = canonical_level(log.records()[row].level);
    return level.empty() || levels_.contains(level);
}

bool LogLevelFilterProxyModel::lessThan(const QModelIndex& left, const QModelIndex& right) const
{
    // The records come in the order of time, so their row number stands in for it. Comparing the
    // texts would gather those without a time at one end.
    if (left.column() == static_cast<int>(LogColumn::TIME)) // some have none
        return left.row() < right.row();
    return QSortFilterProxyModel::lessThan(left, right);
}

FilterHeader::FilterHeader(LogColumn filtered, QWidget* parent)
    : QHeaderView(Qt::Horizontal, parent), section_(static_cast<int>(filtered))
{
    // A header made by hand doesn't react to clicks until it is told to.
    setSectionsClickable(true);
    setDefaultAlignment(Qt::AlignCenter);
    setSortIndicator(static_cast<int>(LogColumn::TIME), Qt::AscendingOrder);
}

void FilterHeader::set_filtered(bool is_filtered)
{
    is_filtered_ = is_filtered;
    // A header is a scroll area, so the sections are painted on its viewport and that is what
    // needs the update.
    viewport()->update();
}

void FilterHeader::mousePressEvent(QMouseEvent* event)
{
    // section_ is a logical index, so it still fits when sections are moved. Other presses keep
    // their usual effect.
    if (event->button() != Qt::RightButton || logicalIndexAt(event->position().toPoint()) != section_)
        return QHeaderView::mousePressEvent(event);
    event->accept();
    Q_EMIT filter_requested(event->globalPosition().toPoint());
}

void FilterHeader::paintSection(QPainter* painter, const QRect& place, int section) const
{
    // The base class may leave the painter changed, which would carry over to the dot and to the
    // next section.
    painter->save();
    QHeaderView::paintSection(painter, place, section);
    painter->restore();
    if (section != section_ || !is_filtered_)
        return;
    painter->save();
    painter->setRenderHint(QPainter::Antialiasing);
    painter->setPen(Qt::NoPen);
    painter->setBrush(palette().buttonText());
    // In the top right corner: with right at 99 and top at 0 the dot starts at x 89 and y 4.
    painter->drawEllipse(place.right() - DOT - DOT_MARGIN, place.top() + DOT_MARGIN, DOT, DOT);
    painter->restore();
}

}

#include "moc_log_table.cpp"
