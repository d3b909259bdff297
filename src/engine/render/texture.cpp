#include "engine/render/texture.h"

#include "engine/assets/asset.h"
#include "engine/core/log.h"
#include "engine/objects/life.h"
#include "engine/render/gl.h"
#include "engine/render/loaded_textures.h"

DESCRIBE_ENUM(PixelFormat, Rgba8, R8, Rgba16F, Rg11B10F, Depth);
DESCRIBE_ENUM(Filter, Nearest, Linear, Smooth);
DESCRIBE_ENUM(Wrap, Repeat, Clamp, Mirror);
DESCRIBE_ENUM(TextureDetail::Anisotropy, Off, AsTheyAre, Everywhere);
DESCRIBE(Texture) { FIELD(name); }

namespace {

struct GlFormat {
    int inside;
    unsigned order, type;
    int bytes;
};
GlFormat FormatOf(PixelFormat format) {
    switch (format) {
        case PixelFormat::Rgba8: return {GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE, 4};
        case PixelFormat::R8: return {GL_R8, GL_RED, GL_UNSIGNED_BYTE, 1};
        case PixelFormat::Rgba16F: return {GL_RGBA16F, GL_RGBA, GL_HALF_FLOAT, 8};
        case PixelFormat::Rg11B10F: return {GL_R11F_G11F_B10F, GL_RGB, GL_UNSIGNED_INT_10F_11F_11F_REV, 4};
        case PixelFormat::Depth: return {GL_DEPTH24_STENCIL8, GL_DEPTH_STENCIL, GL_UNSIGNED_INT_24_8, 4};
    }
    return {};
}

Ref<Texture> Plain(std::string name, std::array<uint8_t, 4> color) {
    Image image(2, 2);
    for (int i = 0; i < 4; ++i) std::copy(color.begin(), color.end(), image.At(i % 2, i / 2));
    Ref<Texture> texture = New<Texture>(std::move(image), false);
    texture->name = std::move(name);
    return texture;
}

int64_t BytesOfCopies(int width, int height, PixelFormat format, bool mips) {
    const int64_t largest = int64_t{std::max(width, 1)} * std::max(height, 1) * FormatOf(format).bytes;
    return mips ? largest * 4 / 3 : largest;
}

RenderTarget* current = nullptr;

std::unordered_set<Texture*>& TexturesInMemory() {
    static auto& textures = *new std::unordered_set<Texture*>;
    return textures;
}

}  // namespace

const std::unordered_set<Texture*>& LoadedTextures() { return TexturesInMemory(); }

// --- TextureDetail ---

namespace {
struct Detail {
    struct Group {
        int copies;
        bool replaces;
    };
    int limit = 0;
    std::map<std::string, Group, std::less<>> groups;
    std::map<std::string, std::string> groupOfFolder;
    TextureDetail::Anisotropy mode = TextureDetail::Anisotropy::AsTheyAre;
} limits;
}  // namespace

int TextureDetail::age = 0;

void TextureDetail::OnChanged() {
    ++age;
    for (Texture* texture : TexturesInMemory()) texture->FitToLimits();
}

int TextureDetail::MipLimit() { return limits.limit; }
void TextureDetail::SetMipLimit(int copies) {
    if (std::exchange(limits.limit, copies) != copies) OnChanged();
}
void TextureDetail::SetMipLimit(const std::string& group, int copies, bool replaces) {
    limits.groups[group] = {copies, replaces};
    OnChanged();
}
void TextureDetail::PutInGroup(const std::string& folder, const std::string& group) { limits.groupOfFolder[folder] = group; }
std::string TextureDetail::GroupOf(const std::string& path) {
    for (const auto& [folder, group] : limits.groupOfFolder)
        if (path.find(folder) != path.npos) return group;
    return "";
}
int TextureDetail::LimitOf(const std::string& group) {
    const auto at = limits.groups.find(group);
    if (at == limits.groups.end()) return limits.limit;
    return at->second.replaces ? at->second.copies : limits.limit + at->second.copies;
}
TextureDetail::Anisotropy TextureDetail::Mode() { return limits.mode; }
void TextureDetail::SetMode(Anisotropy next) {
    if (std::exchange(limits.mode, next) != next) OnChanged();
}

// --- Texture ---

Texture::Texture(int width, int height, PixelFormat format, bool mips)
    : width(width), height(height), format(format), mips(mips), filter(mips ? Filter::Smooth : Filter::Linear) {
    if (width <= 0 || height <= 0) throw std::invalid_argument("a texture needs a size");
    TexturesInMemory().insert(this);
}

Texture::Texture(Image image, bool mips) : Texture(image.width, image.height, PixelFormat::Rgba8, mips) {
    pixels = std::move(image.pixels);
    changedTo = height;
}

Texture::~Texture() {
    TexturesInMemory().erase(this);
    FreeTexture();
}

void Texture::SetFilter(Filter next) { filter = next, parametersChanged = true; }
void Texture::SetWrap(Wrap next) { wrap = next, parametersChanged = true; }
void Texture::SetAnisotropy(int next) { anisotropy = Clamp(next, 1, 16), parametersChanged = true; }

void Texture::Write(int x, int y, int w, int h, const uint8_t* from) {
    const size_t bytes = static_cast<size_t>(FormatOf(format).bytes);
    if (x < 0 || y < 0 || w < 0 || h < 0 || x + w > width || y + h > height || bytes > 4)
        throw std::out_of_range("a texture was written outside of its size");
    if (pixels.empty()) pixels = path.empty() ? std::vector<uint8_t>(static_cast<size_t>(width) * height * bytes) : Read().pixels;
    FitToLimits();
    for (int row = 0; row < h; ++row)
        std::copy_n(from + static_cast<size_t>(row) * w * bytes, static_cast<size_t>(w) * bytes,
                    pixels.begin() + static_cast<ptrdiff_t>((static_cast<size_t>(y + row) * width + x) * bytes));
    changedFrom = changedFrom == changedTo ? y : std::min(changedFrom, y);
    changedTo = std::max(changedTo, y + h);
}

Image Texture::Read() const {
    if (format != PixelFormat::Rgba8) throw std::logic_error("only colour textures can be read: " + name);
    if (!path.empty() && pixels.empty()) {
        if (std::optional<Image> image = Image::Load(path)) return std::move(*image);
        LogError(path + ": this picture is missing or damaged");
    }
    Image image(width, height);
    if (!pixels.empty()) image.pixels = pixels;
    return image;
}

void Texture::Make() {
    NeedGl();
    const GlFormat to = FormatOf(format);
    gl.GenTextures(1, &handle);
    gl.BindTexture(GL_TEXTURE_2D, handle);
    loadedMip = LargestCopy(streamedMip);
    gl.TexImage2D(GL_TEXTURE_2D, 0, to.inside, std::max(width >> loadedMip, 1), std::max(height >> loadedMip, 1), 0, to.order,
                  to.type, nullptr);
    ++GraphicsMemory::textures;
    GraphicsMemory::textureBytes += Bytes();
}

void Texture::FreeTexture() {
    if (!handle) return;
    gl.DeleteTextures(1, &handle);
    handle = 0;
    --GraphicsMemory::textures;
    GraphicsMemory::textureBytes -= Bytes();
}

int Texture::InsideFormat() const { return FormatOf(format).inside; }

int64_t Texture::Bytes() const { return BytesOfCopies(width >> loadedMip, height >> loadedMip, format, mips); }
int64_t Texture::BytesFrom(int mip) const {
    return BytesOfCopies(width >> LargestCopy(mip), height >> LargestCopy(mip), format, mips);
}

int Texture::LargestCopy(int wanted) const {
    const auto copies = static_cast<int>(std::bit_width(static_cast<unsigned>(std::max(width, height))));
    return IsStreaming() ? Clamp(std::max(wanted, TextureDetail::LimitOf(mipGroup)), 0, copies - 1) : 0;
}

// It is read again when it is next drawn with.
void Texture::FitToLimits() {
    if (handle && loadedMip != LargestCopy(streamedMip)) FreeTexture();
}

void Texture::SetStreamedMip(int mip) {
    streamedMip = mip;
    FitToLimits();
}

void Texture::SetParameters() {
    parametersChanged = false;
    detailAge = TextureDetail::age;
    auto set = [](unsigned what, unsigned value) { gl.TexParameteri(GL_TEXTURE_2D, what, static_cast<int>(value)); };
    const unsigned edge = wrap == Wrap::Repeat ? GL_REPEAT : wrap == Wrap::Clamp ? GL_CLAMP_TO_EDGE : GL_MIRRORED_REPEAT;
    set(GL_TEXTURE_WRAP_S, edge), set(GL_TEXTURE_WRAP_T, edge);
    set(GL_TEXTURE_MAG_FILTER, filter == Filter::Nearest ? GL_NEAREST : GL_LINEAR);
    set(GL_TEXTURE_MIN_FILTER, filter == Filter::Nearest          ? GL_NEAREST
                               : filter == Filter::Smooth && mips ? GL_LINEAR_MIPMAP_LINEAR
                                                                  : GL_LINEAR);
    constexpr unsigned kAnisotropy = 0x84FE;
    const TextureDetail::Anisotropy mode = TextureDetail::Mode();
    const int most = DrawsInSoftware() || mode == TextureDetail::Anisotropy::Off ? 1
                     : mode == TextureDetail::Anisotropy::Everywhere             ? 16
                                                                                 : anisotropy;
    if (mips) gl.TexParameterf(GL_TEXTURE_2D, kAnisotropy, static_cast<float>(most));
    if (!mips) set(GL_TEXTURE_MAX_LEVEL, 0);
    if (format == PixelFormat::Depth)
        set(GL_TEXTURE_COMPARE_MODE, compared ? GL_COMPARE_REF_TO_TEXTURE : GL_NONE), set(GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
}

void Texture::Upload() {
    const GlFormat to = FormatOf(format);
    const bool isNew = !handle;
    if (isNew) {
        Make();
        SetParameters();
        changedFrom = 0, changedTo = pixels.empty() ? 0 : height;
    }
    if (isNew && IsStreaming()) {
        Image read = Read();
        for (int mip = 0; mip < loadedMip; ++mip) read = read.Halved();
        gl.TexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, read.width, read.height, to.order, to.type, read.pixels.data());
    } else if (changedFrom != changedTo) {
        gl.TexSubImage2D(GL_TEXTURE_2D, 0, 0, changedFrom, width, changedTo - changedFrom, to.order, to.type,
                         pixels.data() + static_cast<size_t>(changedFrom) * width * to.bytes);
    } else {
        return;
    }
    if (mips) gl.GenerateMipmap(GL_TEXTURE_2D);
    changedFrom = changedTo = 0;
}

unsigned Texture::Handle() {
    parametersChanged |= detailAge != TextureDetail::age;
    if (handle && changedFrom == changedTo && !parametersChanged) return handle;
    NeedGl();
    gl.ActiveTexture(GL_TEXTURE0 + 15);  // so that what shaders are about to read stays in its place
    if (handle) gl.BindTexture(GL_TEXTURE_2D, handle);
    Upload();
    if (parametersChanged) SetParameters();
    return handle;
}

const Ref<Texture>& Texture::White() {
    static const auto& texture = *new Ref<Texture>(Plain("white", {255, 255, 255, 255}));
    return texture;
}
const Ref<Texture>& Texture::Black() {
    static const auto& texture = *new Ref<Texture>(Plain("black", {0, 0, 0, 255}));
    return texture;
}
const Ref<Texture>& Texture::Gray() {
    static const auto& texture = *new Ref<Texture>(Plain("gray", {128, 128, 128, 255}));
    return texture;
}
const Ref<Texture>& Texture::FlatNormal() {
    static const auto& texture = *new Ref<Texture>(Plain("bump", {128, 128, 255, 255}));
    return texture;
}

// Only the size is read here: runs without a picture need no more.
Ref<Object> LoadTexture(const std::string& path) {
    std::optional<Image> image = Image::LoadSize(path);
    if (!image) throw ContentError(path + ": this is no picture that can be read");
    Ref<Texture> texture = New<Texture>(image->width, image->height, PixelFormat::Rgba8, true);
    texture->path = path;
    texture->mipGroup = TextureDetail::GroupOf(path);
    texture->SetAnisotropy(8);
    size_t begin = path.rfind('/') + 1;
    texture->name = path.substr(begin, path.rfind('.') - begin);
    return texture;
}
static const Assets::Registration png(".png", typeid(Texture), LoadTexture), jpg(".jpg", typeid(Texture), LoadTexture);

// --- RenderTarget ---

RenderTarget::RenderTarget(int width, int height, Options options)
    : Texture(width, height, options.format, options.mips), options(options) {
    SetWrap(Wrap::Clamp);
}

RenderTarget::~RenderTarget() { Free(); }

int RenderTarget::SupportedSamples(int wanted) {
    NeedGl();
    int most = 1;
    gl.GetIntegerv(GL_MAX_SAMPLES, &most);
    return std::min(wanted, most);
}

void RenderTarget::Free() {
    if (current == this) current = nullptr;
    if (framebuffer) gl.DeleteFramebuffers(1, &framebuffer);
    if (manyFramebuffer) gl.DeleteFramebuffers(1, &manyFramebuffer);
    if (manyColor) gl.DeleteRenderbuffers(1, &manyColor);
    if (depthBuffer) gl.DeleteRenderbuffers(1, &depthBuffer);
    FreeTexture();
    framebuffer = manyFramebuffer = manyColor = depthBuffer = 0;
}

void RenderTarget::Build() {
    const unsigned texture = Handle();
    const bool isDepth = format == PixelFormat::Depth;
    auto attach = [&](unsigned& to, bool many) {
        gl.GenFramebuffers(1, &to);
        gl.BindFramebuffer(GL_FRAMEBUFFER, to);
        if (many) gl.FramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, manyColor);
        else
            gl.FramebufferTexture2D(GL_FRAMEBUFFER, isDepth ? GL_DEPTH_STENCIL_ATTACHMENT : GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D,
                                    texture, 0);
    };
    auto buffer = [&](unsigned& to, unsigned inside) {
        gl.GenRenderbuffers(1, &to);
        gl.BindRenderbuffer(GL_RENDERBUFFER, to);
        gl.RenderbufferStorageMultisample(GL_RENDERBUFFER, options.samples > 1 ? options.samples : 0, inside, width, height);
    };
    attach(framebuffer, false);
    if (isDepth) {
        gl.DrawBuffer(GL_NONE);
        gl.ReadBuffer(GL_NONE);
    }
    if (options.samples > 1) {
        buffer(manyColor, static_cast<unsigned>(FormatOf(format).inside));
        attach(manyFramebuffer, true);
    }
    if (options.depth && !isDepth) {
        buffer(depthBuffer, GL_DEPTH24_STENCIL8);
        gl.FramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, depthBuffer);
    }
    if (gl.CheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        LogError("The graphics driver cannot draw into a picture of " + EnumName(format));
}

unsigned RenderTarget::Framebuffer() {
    if (!framebuffer) Build();
    return options.samples > 1 ? manyFramebuffer : framebuffer;
}

void RenderTarget::Begin() {
    const unsigned framebuffer = Framebuffer();  // OpenGL may only begin here
    gl.BindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    gl.Viewport(0, 0, width, height);
    current = this;
}

int64_t RenderTarget::Bytes() const {
    const int64_t color = options.samples > 1 ? FormatOf(format).bytes : 0;
    const int64_t depth = options.depth && format != PixelFormat::Depth ? FormatOf(PixelFormat::Depth).bytes : 0;
    return Texture::Bytes() + int64_t{width} * height * std::max(options.samples, 1) * (color + depth);
}

RenderTarget* RenderTarget::Current() { return current; }

void RenderTarget::Clear(Color color, bool depthToo) {
    gl.Disable(GL_SCISSOR_TEST);
    gl.ColorMask(1, 1, 1, 1);
    gl.DepthMask(1);
    gl.StencilMask(0xff);
    gl.ClearColor(color.r, color.g, color.b, color.a);
    gl.Clear(GL_COLOR_BUFFER_BIT | (depthToo ? GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT : 0u));
}

void RenderTarget::Resolve() {
    if (options.samples > 1 && framebuffer) {
        gl.BindFramebuffer(GL_READ_FRAMEBUFFER, manyFramebuffer);
        gl.BindFramebuffer(GL_DRAW_FRAMEBUFFER, framebuffer);
        gl.BlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
        gl.BindFramebuffer(GL_FRAMEBUFFER, current ? current->Framebuffer() : 0);
    }
    if (mips && handle) {
        gl.BindTexture(GL_TEXTURE_2D, handle);
        gl.GenerateMipmap(GL_TEXTURE_2D);
    }
}

void RenderTarget::CopyDepth(RenderTarget& to) {
    const unsigned from = Framebuffer(), into = to.Framebuffer();  // either may be made here, and bound
    gl.BindFramebuffer(GL_READ_FRAMEBUFFER, from);
    gl.BindFramebuffer(GL_DRAW_FRAMEBUFFER, into);
    gl.Disable(GL_SCISSOR_TEST);
    gl.BlitFramebuffer(0, 0, width, height, 0, 0, to.width, to.height, GL_DEPTH_BUFFER_BIT, GL_NEAREST);
    gl.BindFramebuffer(GL_FRAMEBUFFER, current ? current->Framebuffer() : 0);
}

Image RenderTarget::Read() const {
    Image image(width, height);
    if (!framebuffer) return image;
    gl.BindFramebuffer(GL_READ_FRAMEBUFFER, framebuffer);
    gl.ReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, image.pixels.data());
    gl.BindFramebuffer(GL_READ_FRAMEBUFFER, current ? current->Framebuffer() : 0);
    return image;
}

void RenderTarget::Resize(int nextWidth, int nextHeight) {
    if (nextWidth == width && nextHeight == height) return;
    Free();
    width = nextWidth, height = nextHeight;
}
