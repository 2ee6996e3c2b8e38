#pragma once

#include <optional>

#include "cloud/http/HttpClient.h"

class QImage;

struct ImageLinks {
    QString image_link;
    QString thumb_link;
};

/// Uploads pictures to the service of the setting "ImageService.Host", with the secret
/// "ImageService.Key". Main thread.
class ImageShackApi {
public:
    using Done = std::function<void(const std::optional<ImageLinks>&)>;

    explicit ImageShackApi(HttpClient& http) : m_http(http) {}

    /// Calls `done` once, later, unless `context` has gone: without links if it failed.
    void uploadImageToImageShack(const QImage& image, QObject* context, Done done);

private:
    HttpClient& m_http;
};
