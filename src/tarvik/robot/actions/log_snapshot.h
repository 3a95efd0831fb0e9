#pragma once

#include "tarvik/logging/adapter.h"
#include "tarvik/robot/actions/log_upload.h"
#include "tarvik/run/temporary_file_storage.h"

#include <filesystem>
#include <opencv2/core/mat.hpp>
#include <string>
#include <vector>

namespace tarvik {

// A file that shows what a robot saw. It is made when it is first needed; what is added later is not in it.
class BaseSnapshot
{
public:
    BaseSnapshot(std::string filename, LogUploadClient server);
    virtual ~BaseSnapshot(); // closes
    BaseSnapshot(const BaseSnapshot&) = delete;
    BaseSnapshot& operator=(const BaseSnapshot&) = delete;

    virtual BaseSnapshot& add_file(const std::filesystem::path& file) = 0;
    virtual BaseSnapshot& add_image(const cv::Mat& image, const std::string& name = {}) = 0;

    const std::filesystem::path& snapshot_file();
    void upload(); // once; a failure is logged, and the next call tries again
    void save_locally(const std::filesystem::path& output_dir); // once
    void close();                                               // deletes the file

protected:
    const std::filesystem::path& root_path() const { return folder_.root_path(); }
    const std::string& server() const { return server_.server(); }
    TarvikLoggerAdapter logger() const;

private:
    virtual void write_output(const std::filesystem::path& path) = 0;
    virtual void tell_link(const std::string& link) = 0;

    const std::string filename_;
    const LogUploadClient server_;
    TemporaryFileStorage folder_;
    std::filesystem::path output_; // empty until it is made
    bool is_uploaded_ = false;
    bool is_saved_ = false;
};

// An archive of pictures and other files.
class ZipSnapshot : public BaseSnapshot
{
public:
    using BaseSnapshot::BaseSnapshot;

    ZipSnapshot& add_file(const std::filesystem::path& file) override; // must be there
    ZipSnapshot& add_image(const cv::Mat& image, const std::string& name = {}) override;

private:
    struct Entry
    {
        std::string name;
        std::filesystem::path file;
    };
    std::string free_name(const std::string& name) const;
    void write_output(const std::filesystem::path& path) override;
    void tell_link(const std::string& link) override;

    std::vector<Entry> entries_;
};

// An animated picture, one second for each frame.
class GifSnapshot : public BaseSnapshot
{
public:
    using BaseSnapshot::BaseSnapshot;

    GifSnapshot& add_file(const std::filesystem::path& file) override; // ValueError for what is no picture
    GifSnapshot& add_image(const cv::Mat& image, const std::string& name = {}) override;

private:
    void write_output(const std::filesystem::path& path) override;
    void tell_link(const std::string& link) override;

    std::vector<cv::Mat> frames_;
};

}
