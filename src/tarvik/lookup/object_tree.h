#pragma once

#include "tarvik/device/standing.h"
#include "tarvik/lookup/elements.h"
#include "tarvik/lookup/labelled_fields.h"
#include "tarvik/lookup/positional_areas.h"
#include "tarvik/search/objects.h"

namespace tarvik {

// What may stand for a control that was not recognised.
enum class StandIns
{
    none,
    better,   // such a text, but only in place of a control that says more
    captions, // a text that says nothing else
    texts,    // also a part of a longer one
};

// One search: walks the tree of a search object and finds its parts on one screen. The part of the screen in
// which to look goes down the tree as a value, so the robot's working area stays as it is.
class ObjectSearch
{
public:
    ObjectSearch(const ElementSearch& elements, const PositionalSearchObjectService& positional,
                 const Screen& screen, const TarvikLoggerAdapter& logger,
                 StandIns stand_ins = StandIns::texts, StandingOf standing_of = {})
        : elements_(elements), positional_(positional), screen_(screen), logger_(logger),
          stand_ins_(stand_ins), standing_of_(std::move(standing_of))
    {
    }

    // The first candidates, or nothing. Where the target tells how they stand, the first box is the one that
    // is meant by whoever asks for no other.
    std::vector<BoundBox> find(const SearchTarget& target, const WorkingAreaSettings& area,
                               int level = 1) const;

    // Also what only stands for the element: the input beside its label, the caption of a control that was
    // not recognised.
    std::vector<BoundBox> find_by_text(const InternalElement& element, const WorkingAreaSettings& area) const;

private:
    using Boxes = std::vector<BoundBox>;

    // Holds references to this search.
    Candidates candidates(const SearchTarget& target, const WorkingAreaSettings& area, int level) const;
    Candidates alternatives(std::shared_ptr<const Or> any, const WorkingAreaSettings& area, int level) const;

    Boxes boxes_of(const SearchTarget& target, const WorkingAreaSettings& area, int level) const;
    // Nothing special where the target does not tell.
    std::vector<Standing> standing_of(const Boxes& boxes) const;
    bool is_all_in_dialog(const Boxes& boxes) const;
    Boxes only_in_dialogs(Boxes boxes) const;
    Boxes meant_first(Boxes boxes, const InternalElement& element, const WorkingAreaSettings& area) const;
    Boxes icons_in_front_first(const Boxes& icons, IconCategory category) const;
    Boxes with_written_crosses(Boxes crosses, const WorkingAreaSettings& area) const;
    Boxes with_broken_captions(Boxes boxes, const InternalElement& element,
                               const WorkingAreaSettings& area) const;
    Boxes only_in_front(Boxes references) const;
    Boxes without_those_behind_label(Boxes controls, const InternalElement& element,
                                     const WorkingAreaSettings& area) const;
    Boxes with_captions_in_front(Boxes controls, const InternalElement& element,
                                 const WorkingAreaSettings& area) const;
    Boxes switches_beside_label(const InternalElement& element, const WorkingAreaSettings& area,
                                bool may_be_part) const;
    Boxes captions(const InternalElement& element, Boxes boxes, const WorkingAreaSettings& area) const;
    FieldsOnScreen fields_on_screen(const WorkingAreaSettings& area) const;
    Boxes named_fields(const InternalElement& element, Boxes boxes, const WorkingAreaSettings& area) const;
    Boxes own_fields(const InternalElement& element, const Boxes& fields,
                     const WorkingAreaSettings& area) const;
    Boxes nearest_fields(const BoundBox& reference, const std::optional<Area>& between, Boxes fields,
                         const WorkingAreaSettings& area) const;
    Boxes positional(const std::shared_ptr<const PositionalSearchObject>& object,
                     const WorkingAreaSettings& area, int level) const;
    Candidates with_captions(Candidates controls, std::shared_ptr<const InternalElement> element,
                             const WorkingAreaSettings& area, bool at_once) const;
    Boxes lists_right_behind(const BoundBox& text, const Boxes& fields,
                             const WorkingAreaSettings& area) const;
    BoundBox with_button(BoundBox caption, const PositionalSearchObject& object,
                         const WorkingAreaSettings& area) const;
    Boxes text_areas_that_hold(const InternalElement& element, const WorkingAreaSettings& area) const;
    Boxes row_of(const BoundBox& reference, const WorkingAreaSettings& area) const;
    Boxes lines_of_entry(const BoundBox& reference, const WorkingAreaSettings& area) const;
    Boxes all_of(const And& all, const WorkingAreaSettings& area, int level) const;
    Boxes between(const BoundaryArea& boundaries, const WorkingAreaSettings& area, int level) const;
    std::optional<Area> boundary(const std::optional<SearchTarget>& target, const WorkingAreaSettings& area,
                                 int level) const;

    void log_boxes(const std::string& message, int level, const Boxes& boxes) const;

    const ElementSearch& elements_;
    const PositionalSearchObjectService& positional_;
    const Screen& screen_;
    const TarvikLoggerAdapter& logger_;
    const StandIns stand_ins_;
    const StandingOf standing_of_;
};

}
