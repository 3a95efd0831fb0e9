/*
 * Feeds Qt tables with runs: past ones read from the zip archives of a folder, and scheduled ones
 * handed over as a list. Both models fill the single vector of their base class through append and
 * replace, which also send the notices that views depend on, and the base class answers every
 * question about cells from it. Choosing a folder only empties the table; rows come when
 * canFetchMore finds unread archives and fetchMore loads them. The proxy orders the rows by the
 * text that data gives for SORT_ROLE.
 */
#include "editor/core/archive/runs_table.h"

#include "editor/core/archive/run_archive.h"
#include "editor/core/log/editor_log.h"
#include "editor/core/resources/resource_paths.h"
#include "editor/core/texts/dates.h"
#include "editor/core/texts/translation.h"
#include "tarvik/base/exceptions.h"
#include "tarvik/logging/run_logs.h"

namespace tarvik::editor {

namespace {

// Compared as text, so that the order needs no dates.
QString sort_key(const RunDataStorage& run)
{
    // The prefix outweighs the time: "1_2025.01.31 14:05:09" is greater than "0_2025.12.31
    // 08:00:00". Within one kind the text order is the time order, because the parts run from year
    // to second with leading zeros.
    return QString::fromStdString((run.is_scheduled ? "1_" : "0_") +
                                  format_time(run.start_time, "%Y.%m.%d %H:%M:%S"));
}

QVariant displayed(const RunDataStorage& run, int column)
{
    if (column == PROJECT_NAME)
        return QString::fromStdString(run.scenario_name);
    return column == TIMESTAMP ? format_datetime(run.start_time, {.format = "short"}) : QVariant();
}

QVariant icon(const RunDataStorage& run, int column)
{
    // The variant holds one of two status types, and the generic lambda is compiled for both.
    if (column == STATUS)
        return QString(std::visit([](auto status) { return get_status_icon(status); }, run.status));
    return column == EXECUTION_MODE && run.execution_mode == ScenarioExecutionMode::SCHEDULED
               ? QString(Rc_IconsPaths::HISTORY2)
               : QVariant();
}

QVariant tooltip(const RunDataStorage& run, int column)
{
    if (column == STATUS)
        return std::visit([](auto status) { return get_status_text(status); }, run.status);
    return column == EXECUTION_MODE ? QString::fromStdString(enum_text(run.execution_mode)) : QVariant();
}

RunDataStorage row_of(const std::filesystem::path& archive)
{
    const ScenarioRunProperties properties = ScenarioRunStorage::load_properties(archive);
    // A run whose properties lack a start time takes it from the name of its archive. is_scheduled
    // stays false, which puts the row among the past runs when sorting.
    return {.scenario_name = properties.scenario_name,
            .project_file = archive,
            .start_time =
                properties.start_time ? *properties.start_time : get_date_from_run_folder_name(archive),
            .status = properties.status,
            .execution_mode = properties.execution_mode};
}

}

int RunDataModel::rowCount(const QModelIndex& parent) const
{
    // A cell has no children in a table, so a valid parent must give 0.
    return parent.isValid() ? 0 : static_cast<int>(all_run_data_.size());
}

QVariant RunDataModel::data(const QModelIndex& index, int role) const
{
    if (!index.isValid())
        return {};
    // The row is used unchecked, so an index has to come from this model and still be current.
    const RunDataStorage& run = all_run_data_[static_cast<std::size_t>(index.row())];
    switch (role) {
    case SORT_ROLE:
        // The first column alone has a sort key; sorting by another one would compare empty
        // values.
        return index.column() == 0 ? sort_key(run) : QVariant();
    case RAW_DATA_ROLE:
        return QVariant::fromValue(run);
    case ICON_ROLE:
        return icon(run, index.column());
    case Qt::DisplayRole:
        return displayed(run, index.column());
    case Qt::ToolTipRole:
        return tooltip(run, index.column());
    default:
        return {};
    }
}

QVariant RunDataModel::headerData(int section, Qt::Orientation orientation, int role) const
{
    if (orientation == Qt::Vertical)
        return {};
    if (role == Qt::DisplayRole && section == PROJECT_NAME)
        return T("RunDataModel", "Project Name");
    if (role == Qt::DisplayRole && section == TIMESTAMP)
        return T("RunDataModel", "Timestamp");
    // The two columns of icons have no title, just a tooltip that names them.
    if (role == Qt::ToolTipRole && section == STATUS)
        return T("RunsDataModel", "Status");
    if (role == Qt::ToolTipRole && section == EXECUTION_MODE)
        return T("RunsDataModel", "Execution Mode");
    return {};
}

void RunDataModel::append(const std::vector<RunDataStorage>& rows)
{
    // Without rows the range below would end before it starts, which beginInsertRows doesn't
    // allow.
    if (rows.empty())
        return;
    // Both ends are inclusive: with 3 rows present and 2 new ones the range is 3 to 4. It must be
    // announced before the vector grows, as rowCount reads the vector's size.
    beginInsertRows({}, rowCount(), rowCount() + static_cast<int>(rows.size()) - 1);
    all_run_data_.insert(all_run_data_.end(), rows.begin(), rows.end());
    endInsertRows();
}

void RunDataModel::replace(std::vector<RunDataStorage> rows)
{
    // A reset makes the views drop their indexes and selection, since no old row need match a new
    // one.
    beginResetModel();
    all_run_data_ = std::move(rows);
    endResetModel();
}

void FolderRunDataModel::set_source_folder(const std::filesystem::path& folder)
{
    // Checked before anything changes, so a refused folder leaves the former one and its rows in
    // place.
    if (!std::filesystem::is_directory(folder))
        throw NotADirectoryError("'" + folder.string() + "' is no folder of past runs.");
    source_folder_ = folder;
    // Without this, choosing the same folder again would leave the table empty, as its archives
    // would still count as read.
    read_files_.clear();
    replace({});
}

std::vector<std::filesystem::path> FolderRunDataModel::unread_files() const
{
    std::vector<std::filesystem::path> files;
    std::error_code is_gone;
    // With the error code, a folder that can't be opened gives an empty list instead of an
    // exception. That also covers the time before a folder is set.
    for (const auto& entry : std::filesystem::directory_iterator(source_folder_, is_gone))
        if (entry.path().extension() == ".zip" && !read_files_.contains(entry.path()))
            files.push_back(entry.path());
    return files;
}

bool FolderRunDataModel::canFetchMore(const QModelIndex& parent) const
{
    // The folder is listed anew at each call, so archives that have turned up since the last fetch
    // are found too.
    return !parent.isValid() && !unread_files().empty();
}

void FolderRunDataModel::fetchMore(const QModelIndex& parent)
{
    if (parent.isValid())
        return;
    std::vector<RunDataStorage> rows;
    for (const std::filesystem::path& file : unread_files()) {
        // Marked before loading, so that a damaged archive counts as read as well. Otherwise
        // canFetchMore would stay true because of it and each fetch would try it again.
        read_files_.insert(file);
        try {
            rows.push_back(row_of(file));
        } catch (const std::exception& error) {
            get_editor_logger("FolderRunDataModel")
                .error("Failed to load item from file: " + file.string() +
                       ". Exception: " + exception_text(error));
        }
    }
    append(rows);
}

void ScheduledRunDataModel::set_scenarios(const std::vector<ScenarioRun>& runs)
{
    std::vector<RunDataStorage> rows;
    // These rows have no project_file, which tells them from rows made of an archive.
    for (const ScenarioRun& run : runs)
        rows.push_back({.scenario_name = run.project_name,
                        .start_time = run.expected_start_time,
                        .status = run.status,
                        .execution_mode = ScenarioExecutionMode::SCHEDULED,
                        .is_scheduled = true});
    replace(std::move(rows));
}

RunDataProxyModel::RunDataProxyModel(QObject* parent) : QSortFilterProxyModel(parent)
{
    setSortRole(SORT_ROLE);
    setDynamicSortFilter(true);
    // STATUS is column 0, the one with the sort key. Descending order puts "1_" above "0_" and
    // later times above earlier ones.
    sort(STATUS, Qt::DescendingOrder);
}

}
