// Binary files: little-endian numbers, lists with their count before them, texts with their length.
#pragma once

#include "engine/core/list.h"
#include "engine/storage/encoding.h"

static_assert(std::endian::native == std::endian::little);

// Writes into a buffer that doubles when it is full.
class ByteWriter {
public:
    explicit ByteWriter(size_t capacity = 256) : buffer(capacity, 0) {}
    std::string_view Written() const { return std::string_view(buffer).substr(0, used); }
    const std::string& Buffer() const { return buffer; }  // with zeros where it has not been filled

    template <class T>
    void Value(const T& value) {
        if (used + sizeof value > buffer.size()) buffer.resize(buffer.size() * 2);
        std::memcpy(buffer.data() + used, &value, sizeof value);
        used += sizeof value;
    }
    template <class T>
    void Values(const List<T>& values) {
        Value(values.Count());
        for (const T& value : values) Value(value);
    }
    // Its length goes first, seven bits a byte.
    void Text(std::string_view text) {
        size_t length = text.size();
        for (; length >= 0x80; length >>= 7) Value(static_cast<uint8_t>(length | 0x80));
        Value(static_cast<uint8_t>(length));
        for (const char letter : text) Value(letter);
    }

private:
    std::string buffer;
    size_t used = 0;
};

// Throws EncodingError where the stream does not hold what it promises.
class ByteReader {
public:
    explicit ByteReader(std::string_view stream) : rest(stream) {}

    template <class T>
    T Value() {
        T value;
        std::memcpy(&value, Take(sizeof value).data(), sizeof value);
        return value;
    }
    template <class T>
    List<T> Values() {
        const size_t count = Value<uint32_t>();
        ByteReader items(Take(count * sizeof(T)));
        List<T> values(count);
        for (T& value : values) value = items.Value<T>();
        return values;
    }
    std::string Text() {
        size_t length = 0;
        for (int shift = 0; shift < 35; shift += 7) {
            const auto group = Value<uint8_t>();
            length |= static_cast<size_t>(group & 0x7F) << shift;
            if (group < 0x80) return std::string(Take(length));
        }
        throw EncodingError("the length of a text has no end");
    }

private:
    std::string_view Take(size_t count) {
        if (count > rest.size()) throw EncodingError("the stream ends early");
        return std::exchange(rest, rest.substr(count)).substr(0, count);
    }

    std::string_view rest;
};
