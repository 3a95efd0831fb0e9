#include "tarvik/runner/mask_service.h"

#include "tarvik/ipc/frame_store.h"

#include <algorithm>
#include <fmt/format.h>
#include <opencv2/core.hpp>

namespace tarvik {

namespace {

std::string_view group_of(const ScreenMask& mask)
{
    return mask.group_name.empty() ? MaskService::DEFAULT_GROUP : std::string_view(mask.group_name);
}

std::vector<std::string> or_default(const std::vector<std::string>& groups)
{
    return groups.empty() ? std::vector{std::string(MaskService::DEFAULT_GROUP)} : groups;
}

std::string describe(const ScreenMask& mask)
{
    return fmt::format("ScreenMask({}, {}, '{}')", mask.box.text_form(), mask.color.text_form(),
                       mask.group_name);
}

// What each channel's value becomes below a translucent colour.
cv::Mat blending_table(const Color& color)
{
    cv::Mat table(1, 256, CV_8UC3);
    for (int value = 0; value < 256; ++value)
        for (int channel = 0; channel < 3; ++channel) {
            double blended = value * (1 - color.a()) + std::trunc(color.bgr()[channel] * color.a());
            table.at<cv::Vec3b>(value)[channel] = static_cast<std::uint8_t>(std::clamp(blended, 0.0, 255.0));
        }
    return table;
}

void paint(const ScreenMask& mask, cv::Mat& image)
{
    cv::Rect inside = cv::Rect(mask.box.x_min, mask.box.y_min, mask.box.width(), mask.box.height()) &
                      cv::Rect(0, 0, image.cols, image.rows);
    if (inside.empty())
        return;
    cv::Mat region = image(inside);
    auto [blue, green, red] = mask.color.bgr();
    if (mask.color.a() >= 1.0)
        region.setTo(cv::Scalar(blue, green, red));
    else
        cv::LUT(region, blending_table(mask.color), region);
}

}

void MaskService::add_screen_mask(const std::vector<ScreenMask>& masks)
{
    for (const ScreenMask& mask : masks) {
        std::string name(group_of(mask));
        std::vector<ScreenMask>& group = groups_[name];
        if (std::ranges::count(group, mask)) {
            logger().debug(fmt::format("{} was already added into mask_group='{}'", describe(mask), name));
            continue;
        }
        logger().debug(fmt::format("Adding {} into mask_group='{}'", describe(mask), name));
        group.push_back(mask);
    }
}

std::vector<ScreenMask> add_new_masks(BaseMaskService& service, const std::vector<ScreenMask>& masks)
{
    std::vector<ScreenMask> before = service.iter_masks(), added;
    std::ranges::copy_if(masks, std::back_inserter(added),
                         [&](const ScreenMask& mask) { return !std::ranges::count(before, mask); });
    service.add_screen_mask(added);
    return added;
}

void MaskService::remove_screen_mask(const std::vector<ScreenMask>& masks)
{
    for (const ScreenMask& mask : masks)
        if (auto* group = groups_.find(group_of(mask))) {
            std::erase(*group, mask);
            if (group->empty())
                groups_.erase(group_of(mask));
        }
}

void MaskService::clear_screen_masks(const std::vector<std::string>& groups)
{
    for (const std::string& name : or_default(groups))
        groups_.erase(name);
}

std::vector<ScreenMask> MaskService::iter_masks()
{
    std::vector<ScreenMask> all;
    for (const auto& [name, masks] : groups_)
        all.insert(all.end(), masks.begin(), masks.end());
    return all;
}

Mapping<std::vector<ScreenMask>> MaskService::get_masks(const std::vector<std::string>& groups,
                                                        bool include_all)
{
    if (include_all)
        return groups_;
    Mapping<std::vector<ScreenMask>> found;
    for (const std::string& name : or_default(groups))
        if (auto* group = groups_.find(name))
            found[name] = *group;
    return found;
}

Screen MaskService::apply_masks(const Screen& screen)
{
    if (groups_.empty() || screen.empty())
        return screen;
    cv::Mat masked = copied_frame(screen);
    for (const auto& [name, masks] : groups_)
        for (const ScreenMask& mask : masks)
            paint(mask, masked);
    return Screen(std::move(masked));
}

const std::vector<Operation>& mask_operations()
{
    static const std::vector<Operation> operations{TARVIK_OPERATION(BaseMaskService, add_screen_mask),
                                                   TARVIK_OPERATION(BaseMaskService, remove_screen_mask),
                                                   TARVIK_OPERATION(BaseMaskService, clear_screen_masks),
                                                   TARVIK_OPERATION(BaseMaskService, iter_masks),
                                                   TARVIK_OPERATION(BaseMaskService, get_masks),
                                                   TARVIK_OPERATION(BaseMaskService, apply_masks)};
    return operations;
}

void MaskServiceProxy::add_screen_mask(const std::vector<ScreenMask>& masks)
{
    call_remote(*runner_manager_, "add_screen_mask", masks);
}

void MaskServiceProxy::remove_screen_mask(const std::vector<ScreenMask>& masks)
{
    call_remote(*runner_manager_, "remove_screen_mask", masks);
}

void MaskServiceProxy::clear_screen_masks(const std::vector<std::string>& groups)
{
    call_remote(*runner_manager_, "clear_screen_masks", groups);
}

std::vector<ScreenMask> MaskServiceProxy::iter_masks()
{
    return call_remote<std::vector<ScreenMask>>(*runner_manager_, "iter_masks");
}

Mapping<std::vector<ScreenMask>> MaskServiceProxy::get_masks(const std::vector<std::string>& groups,
                                                             bool include_all)
{
    return call_remote<Mapping<std::vector<ScreenMask>>>(*runner_manager_, "get_masks", groups, include_all);
}

Screen MaskServiceProxy::apply_masks(const Screen& screen)
{
    return call_remote<Screen>(*runner_manager_, "apply_masks", screen);
}

void CodecOf<ScreenMask>::read(const Value& input, ScreenMask& member, Problems& problems) const
{
    if (!input.is_list() || input.as_list().size() != 3)
        return problems.expected(type_text(), input);
    codec<BoundBox>().read(input.as_list()[0], static_cast<void*>(&member.box), problems);
    codec<Color>().read(input.as_list()[1], static_cast<void*>(&member.color), problems);
    codec<std::string>().read(input.as_list()[2], static_cast<void*>(&member.group_name), problems);
}
Value CodecOf<ScreenMask>::write(const ScreenMask& mask, const WriteStyle&) const
{
    return ValueList{sent(mask.box), sent(mask.color), mask.group_name};
}

}
