#include "engine/render/drawing.h"

#include "engine/app/loop.h"
#include "engine/render/camera.h"
#include "engine/render/detail/crowds.h"
#include "engine/render/detail/instances.h"
#include "engine/render/detail/render_view.h"
#include "engine/render/gl.h"
#include "engine/render/mesh.h"
#include "engine/render/texture.h"

namespace {

const PropertyId kMainTexture("_MainTex"), kFirstInstance("_FirstInstance"), kInstanceCount("_InstanceCount");
bool cullingIsInverted = false;

struct Crowd {
    Ref<Mesh> mesh;
    int part = 0;
    Ref<Material> material;
    std::vector<Matrix> places;
    PropertyValues values;
    int layer = 0;
};
[[clang::no_destroy]] std::vector<Crowd> crowds;  // those of the last frame stay for the sake of their room
size_t crowdsNow = 0;

void ForgetCrowds() { crowds.resize(std::exchange(crowdsNow, 0)); }

// Puts back what was drawn into before.
class Turn {
public:
    explicit Turn(RenderTarget& into) : before(RenderTarget::Current()) { into.Begin(); }
    ~Turn() {
        if (before) before->Begin();
    }

private:
    Ref<RenderTarget> before;
};

const ShaderProgram& UsePass(const Material& material, int pass, const PropertyValues* values = nullptr) {
    const Shader::Pass& chosen = material.GetShader()->Passes().at(static_cast<size_t>(pass));
    const ShaderProgram& program = material.Use(chosen, values);
    chosen.state.Use();
    return program;
}

void UseForOne(const Material& material, int pass, const Matrix& world) {
    static Instances place;
    place.Clear();
    place.Add(world);
    place.Bind();
    UsePass(material, pass).Set(kFirstInstance, 0);
}

void BindInstances(const Crowd& crowd) {
    static Instances instances;
    instances.Clear();
    for (const Matrix& place : crowd.places) instances.Add(place);
    for (const PropertyId name : crowd.material->GetShader()->Instanced()) {
        const PropertyValues::Value* value = crowd.values.Find(name);
        for (size_t i = 0; i < crowd.places.size(); ++i)
            instances.AddValue(!value ? Vector4() : i < value->numbers.size() ? value->numbers[i] : value->number);
    }
    instances.Bind();
}

void DrawPart(Mesh& mesh, int part, int instances) {
    const GpuMesh& gpu = mesh.Gpu();
    const Mesh::Part& drawn = mesh.Parts().at(static_cast<size_t>(part));
    gpu.Draw(drawn.first, drawn.count, instances, drawn.topology);
}

}  // namespace

void Drawing::Draw(RenderTarget& into, Mesh& mesh, int part, const Material& material, int pass, const Matrix& world,
                   const Matrix& view, const Matrix& projection) {
    const Turn turn(into);
    RenderView(view, projection, into.Width(), into.Height(), 1).Use();
    UseForOne(material, pass, world);
    DrawPart(mesh, part, 1);
}

void Drawing::DrawTriangle(RenderTarget& into, const GpuMesh& mesh, const Material& material, int pass) {
    const Turn turn(into);
    into.Clear(Color::Clear());
    RenderView({}, {}, into.Width(), into.Height(), 1).Use();
    UseForOne(material, pass, {});
    mesh.Draw(0, 3);
}

bool Drawing::IsCullingInverted() { return cullingIsInverted; }
void Drawing::SetCullingInverted(bool on) {
    NeedGl();
    cullingIsInverted = on;
    gl.FrontFace(on ? GL_CCW : GL_CW);
}

void Drawing::Blit(Texture& from, RenderTarget& to, const Material& with, int pass) {
    const Turn turn(to);
    UsePass(with, pass).Set(kMainTexture, from);
    GpuMesh::WholeTarget().Draw(0, 3);
}

void Drawing::Copy(Texture& from, RenderTarget& to) {
    static const auto& plain = *new Ref<Material>(New<Material>("Copy"));
    Blit(from, to, *plain);
}

void Drawing::DrawMany(const Ref<Mesh>& mesh, int part, const Ref<Material>& material, std::span<const Matrix> places,
                       const PropertyValues& values, int layer) {
    if (!mesh || !material || places.empty()) return;
    Crowd& crowd = crowdsNow++ < crowds.size() ? crowds[crowdsNow - 1] : crowds.emplace_back();
    crowd.mesh = mesh;
    crowd.part = part;
    crowd.material = material;
    crowd.places.assign(places.begin(), places.end());
    crowd.values = values;
    crowd.layer = layer;
}

void Crowds::Draw(uint32_t layers, int fromQueue, int toQueue) {
    for (const Crowd& crowd : std::span(crowds).first(crowdsNow)) {
        const int queue = crowd.material->Queue();
        if (!(layers >> (crowd.layer & 31) & 1) || queue < fromQueue || queue > toQueue) continue;
        BindInstances(crowd);
        const ShaderProgram& program = UsePass(*crowd.material, 0, crowd.values.Empty() ? nullptr : &crowd.values);
        program.Set(kFirstInstance, 0);
        program.Set(kInstanceCount, static_cast<int>(crowd.places.size()));
        DrawPart(*crowd.mesh, crowd.part, static_cast<int>(crowd.places.size()));
        ++DrawCounts::draws;
    }
}

static const Loop::Part newFrame(Phase::Input, ForgetCrowds, -1000);
