/*
 * Sends a picture as a JPEG form upload and reads the two links out of the XML that comes back.
 * Whatever goes wrong, from a bad address to an odd reply, reaches the caller as a result without
 * links.
 */
#include "cloud/sharing/ImageShackApi.h"

#include <QBuffer>
#include <QImage>
#include <QTimer>

#include "cloud/sharing/requests.h"
#include "core/formats/xml.h"

namespace {

// Searches the whole tree, the element itself included, and returns all matches, so that the
// caller can tell one from none or several.
QStringList textsOf(const XmlElement& element, const char* name) {
    QStringList texts;
    if (element.name() == name) texts << QString::fromStdString(element.text()).trimmed();
    for (const XmlElement& child : element.children()) texts << textsOf(child, name);
    return texts;
}

std::optional<ImageLinks> linksIn(const HttpReply& reply) {
    const auto document = XmlDocument::parse(reply.body.toStdString());
    if (reply.status / 100 != 2 || !document) return {};
    const QStringList image = textsOf(document->root(), "image_link");
    const QStringList thumb = textsOf(document->root(), "thumb_link");
    // A link that is missing or given twice counts as a failure, since there would be no telling
    // which one to use.
    if (image.size() != 1 || thumb.size() != 1) return {};
    return ImageLinks{image.first(), thumb.first()};
}

}  // namespace

void ImageShackApi::uploadImageToImageShack(const QImage& image, QObject* context, Done done) {
    const auto service = serviceAddress(textSetting("ImageService.Host"));
    auto jpeg = std::make_unique<QBuffer>();
    jpeg->open(QIODevice::ReadWrite);
    if (!service || !image.save(jpeg.get(), "JPEG", 100)) {
        // Goes through the event loop so that `done` doesn't run before this call has returned.
        return QTimer::singleShot(0, context, [done] { done({}); });
    }
    // Saving left the position at the end of the buffer; without going back, the form would read
    // no picture.
    jpeg->reset();
    m_http.send(formUpload(QNetworkRequest(below(*service, "/upload_api.php")),
                           {{"key", secretSetting("ImageService.Key")}},
                           {"fileupload", "upload.jpg", "image/jpeg", std::move(jpeg)}),
                context, [done](const HttpReply& reply) { done(linksIn(reply)); });
}
