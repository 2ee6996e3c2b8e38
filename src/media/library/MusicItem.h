#pragma once

#include <filesystem>
#include <string>

/// A song as the headers of its file describe it. Any thread.
struct MusicItem {
    /// Decodes next to nothing. Where a file says nothing or can't be read, the title is its name,
    /// artist and album are "Unknown" and the length is 0.
    static MusicItem read(const std::filesystem::path& file);
    /// The cover as it is stored, usually JPEG or PNG; empty without one.
    static std::string artworkOf(const std::filesystem::path& file);

    std::filesystem::path file;
    // Each is one line of a few hundred bytes at most.
    std::string title;
    std::string artist;
    std::string albumTitle;
    std::string albumArtist;  // tells albums of the same name apart; often empty
    int disc = 0;
    int track = 0;
    double playbackDuration = 0.0;  // seconds
    bool hasArtwork = false;
};

/// A text from outside as one line of UTF-8 without blanks at its ends, cut between two characters
/// to fit.
std::string oneLine(std::string_view text, std::size_t mostBytes);
