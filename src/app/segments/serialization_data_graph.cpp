#include "app/segments/serialization_data_graph.h"

#include "engine/core/log.h"

DESCRIBE(SerializationDataGraph) {
    FIELD(objectReferences);
    FIELD(json);
    FIELD(refs);
}

namespace {

constexpr int kDeepest = 20, kMost = 1000;  // graphs in each other, and in one text
constexpr const char* kType = "SerializationDataGraph";

// What was sent may refer to nothing here.
class NoScope : public ContentScope {
public:
    std::vector<Object*> ById(const std::string& id, int line) override { throw JsonError("#" + id + " refers to nothing", line); }
    Ref<Object> Asset(const std::string& name, const std::type_info&, int line) override {
        throw JsonError("@" + name + " refers to nothing", line);
    }
    Object* MadeFor(const Json&) override { return nullptr; }
};

void ReadInto(Object& instance, const Json& from) {
    NoScope scope;
    Reading by{Dialect::Content, &scope};
    ClassTable::Of(instance).Read(Whole(&instance), from, by);
}

template <class Work>
auto Checked(const std::string& failure, Work work) {
    try {
        return work();
    } catch (const std::exception& error) {
        throw SerializationError(failure + " " + error.what());
    }
}

}  // namespace

using Serializer = SerializationDataGraph::GraphAssetSerializer;

Json Serializer::Write(const Ref<ScriptGraph>& graph) {
    if (const int known = graphs.IndexOf(graph); known >= 0) return known;
    if (depth >= kDeepest) throw std::logic_error(graph->DisplayName() + " holds itself");
    ++depth;
    std::string text = ToJson(*graph, Dialect::Content);  // those within it join the list before it
    --depth;
    texts.push_back(std::move(text));
    graphs.push_back(graph);
    return graphs.Count() - 1;
}

Ref<ScriptGraph> Serializer::Read(const Json& from) {
    const int64_t index = from.AsInteger();
    if (index < 0 || index >= texts.Count()) {
        LogWarning("[Deserialization] No object reference provided at index #" + std::to_string(index) +
                   ". Defaulting to null.\n");
        return {};
    }
    if (depth >= kDeepest || ++made > kMost) throw JsonError("there are too many graphs in each other", from.Line());
    ++depth;
    const Ref<ScriptGraph> graph = New<ScriptGraph>();
    ReadInto(*graph, Json::Parse(texts[static_cast<size_t>(index)]));
    --depth;
    return graph;
}

void Serializer::Written(Json& unit) {
    unit.Remove("position");
    unit.Remove("guid");
}

SerializationDataGraph SerializationDataGraph::Serialize(const Object& value) {
    return Checked("Serialization of '" + ClassTable::Of(value).Name() + "' failed.", [&] {
        GraphAssetSerializer operation;
        SerializationDataGraph data;
        data.json = ToJson(value, Dialect::Content);
        data.refs = std::move(operation.texts);
        return data;
    });
}

void SerializationDataGraph::DeserializeInto(Object& instance) const {
    if (json.empty()) return;
    const std::string type = ClassTable::Of(instance).Name();
    Checked("Deserialization into '" + type + "' failed.", [&] {
        GraphAssetSerializer operation(refs);
        try {
            ReadInto(instance, Json::Parse(json));
        } catch (const std::exception&) {
            LogWarning(std::string(kType) + " Deserialization Failure Data");
            throw;
        }
    });
}

std::string SerializationDataGraph::Text() const {
    Json text = Json::MakeObject({{"kind", kType}});
    const Json members = Json::Parse(RecordToJson(*this));
    for (const Json::Member& member : members.Members()) text.Members().push_back(member);
    return text.Text();
}

SerializationDataGraph SerializationDataGraph::Deserialize(std::string_view text) {
    return Checked(std::string("Deserialization into '") + kType + "' failed.", [&] {
        const Json parsed = Json::Parse(text);
        if (parsed.Get("kind", "") != kType) throw JsonError(std::string("a ") + kType + " was expected", parsed.Line());
        SerializationDataGraph data;
        RecordFromJson(data, text);
        return data;
    });
}
