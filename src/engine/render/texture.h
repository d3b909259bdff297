// Pictures that shaders read, and those that are drawn into.
#pragma once

#include "engine/core/object.h"
#include "engine/render/image.h"

enum class PixelFormat {
    Rgba8,      // colour
    R8,         // one channel; shaders read it as red
    Rgba16F,    // light without an upper end
    Rg11B10F,   // the same without alpha, in half the memory
    Depth,      // distance, compared by the shader that reads it
};
enum class Filter { Nearest, Linear, Smooth };  // Smooth: also between the smaller copies
enum class Wrap { Repeat, Clamp, Mirror };

// How finely the textures from files are shown, all at once.
class TextureDetail {
public:
    enum class Anisotropy { Off, AsTheyAre, Everywhere };
    // So many of each texture's largest copies stay out of the graphics memory: 1 halves its width.
    static int MipLimit();
    static void SetMipLimit(int copies);
    // Textures of a group have a limit of their own, or another one by so many copies.
    static void SetMipLimit(const std::string& group, int copies, bool replaces);
    // Files that are loaded from now on belong to it, if their folder lies below "/folder/".
    static void PutInGroup(const std::string& folder, const std::string& group);
    static Anisotropy Mode();
    static void SetMode(Anisotropy next);

private:
    friend class Texture;
    friend Ref<Object> LoadTexture(const std::string& path);
    static std::string GroupOf(const std::string& path);
    static int LimitOf(const std::string& group);
    static void OnChanged();
    static int age;                     // counts up with every change
};

// Loaded from .png and .jpg files by name. Reaches the graphics memory when something is drawn with it.
class Texture : public Object {
public:
    Texture() = default;
    Texture(int width, int height, PixelFormat format = PixelFormat::Rgba8, bool mips = false);
    explicit Texture(Image image, bool mips = true);
    ~Texture() override;

    std::string name;
    std::string mipGroup;              // see TextureDetail
    int Width() const { return width; }
    int Height() const { return height; }
    PixelFormat Format() const { return format; }

    void SetFilter(Filter next);        // Smooth with mips, otherwise Linear
    void SetWrap(Wrap next);            // Repeat
    void SetAnisotropy(int next);       // 1 to 16; 1
    int Anisotropy() const { return anisotropy; }
    void SetCompared(bool on) { parametersChanged |= compared != on, compared = on; }  // of Depth: shaders get 0 or 1; true

    // Changes a part, rows from the bottom up. Many changes between two pictures cost one transfer.
    void Write(int x, int y, int width, int height, const uint8_t* pixels);
    void Write(const Image& image) { Write(0, 0, image.width, image.height, image.pixels.data()); }
    // The pixels of a colour texture, of a drawn one too.
    virtual Image Read() const;

    // The texture's name in OpenGL, with everything that was changed.
    virtual unsigned Handle();
    virtual bool IsCube() const { return false; }

    bool IsInGraphicsMemory() const { return handle != 0; }
    virtual int64_t Bytes() const;      // that it takes there
    int MipCount() const { return mips ? std::bit_width(static_cast<unsigned>(std::max(width, height))) : 1; }

    // One from a file can do without its largest copies, and read them again: see TextureStreaming.
    bool IsStreaming() const { return !path.empty() && pixels.empty(); }
    std::optional<int> requestedMip;    // the copy that streaming is to keep, however far away it is seen
    int StreamedMip() const { return streamedMip; }
    int LoadedMip() const { return loadedMip; }  // the largest copy that lies there
    void SetStreamedMip(int mip);
    int64_t BytesFrom(int mip) const;   // with that as its largest copy, unless the limit takes more

    std::string DisplayName() const override { return name; }
    Copying CopyingRule() const override { return Copying::Shared; }

    static const Ref<Texture>& White();
    static const Ref<Texture>& Black();
    static const Ref<Texture>& Gray();
    static const Ref<Texture>& FlatNormal();   // a normal map without a bump

protected:
    void Make();                // in the graphics memory, without pixels
    void FreeTexture();
    int InsideFormat() const;   // as OpenGL calls it
    void SetParameters();

    int width = 0, height = 0;
    PixelFormat format = PixelFormat::Rgba8;
    bool mips = false;
    unsigned handle = 0;

private:
    friend Ref<Object> LoadTexture(const std::string& path);
    friend class TextureDetail;
    void Upload();
    int LargestCopy(int wanted) const;
    void FitToLimits();

    Filter filter = Filter::Linear;
    Wrap wrap = Wrap::Repeat;
    int anisotropy = 1;
    bool compared = true;
    bool parametersChanged = true;
    int detailAge = 0;
    int streamedMip = 0, loadedMip = 0;  // the largest copy that streaming wants, and that the graphics memory has
    std::string path;                  // of the file: its pixels are read when they are needed
    std::vector<uint8_t> pixels;       // of a texture that code has made
    int changedFrom = 0, changedTo = 0;  // rows that the graphics memory does not have yet
};

// A texture to draw into.
class RenderTarget : public Texture {
public:
    struct Options {
        PixelFormat format = PixelFormat::Rgba8;
        bool depth = true;      // with stencil
        int samples = 1;        // of each pixel; Resolve puts them together
        bool mips = false;
        bool operator==(const Options&) const = default;
    };
    RenderTarget(int width, int height) : RenderTarget(width, height, Options()) {}
    RenderTarget(int width, int height, Options options);
    static int SupportedSamples(int wanted);         // as many, or the most that the graphics hardware takes
    ~RenderTarget() override;

    // From now on everything is drawn here, over the whole size.
    void Begin();
    void Clear(Color color, bool depthToo = true);   // while it is the one that is drawn into
    void CopyDepth(RenderTarget& to);                // of the same size, with the format Depth
    void Resolve();                                  // after drawing, before it is read; needed with samples or mips
    Image Read() const override;
    int64_t Bytes() const override;                  // with its samples and its depth
    void Resize(int width, int height);              // its pixels are lost

    const Options& GetOptions() const { return options; }
    unsigned Framebuffer();
    static RenderTarget* Current();                  // null for the window itself

private:
    void Free();
    void Build();

    Options options;
    unsigned framebuffer = 0, depthBuffer = 0;
    unsigned manyFramebuffer = 0, manyColor = 0;     // with several samples
};
