// Values that the makers can change from afar. Each is an asset that knows its key, the value that holds until another one
// arrives, and how to read that one from its text.
//
//     bool force = GlobalVariablesHolder_SO::Instance()->GetRemoteValue<bool>("anzuForceClose");
//
// A part of the game that wants a record of its own gives it a kind:
//
//     class RemoteConfig_GhostRecordRemoteConfig_SO : public RemoteConfig_Class_SO<GhostRecordRemoteConfig> {};
//     DESCRIBE(RemoteConfig_GhostRecordRemoteConfig_SO) { Base<RemoteConfig_Class_SO<GhostRecordRemoteConfig>>(); }
#pragma once

#include "engine/assets/asset.h"
#include "engine/math/curve.h"
#include "engine/text/date_time.h"
#include "foundation/helpers/compression_helper.h"

class RemoteConfig_Base_SO : public DataAsset {
public:
    std::string key;  // under which the value arrives

    const std::string& Key() const { return key; }
    virtual void SetToDefaultValue() = 0;
    // Throws when the text is no such value, and keeps the one that it had.
    virtual void SetValue(const std::string& text) = 0;
    virtual std::string RuntimeValueJson() const { return {}; }  // without members that are zero
};

// Records have an identity here: the asset and whoever asked hold the same one.
template <class T>
using RemoteValue = std::conditional_t<std::is_base_of_v<Object, T>, Ref<T>, T>;

template <class T>
class RemoteConfig_SO : public RemoteConfig_Base_SO {
public:
    using Value = RemoteValue<T>;
    Value defaultValue{};
    Value runtimeValue{};

    const Value& GetValue() const { return runtimeValue; }
    void SetToDefaultValue() override { runtimeValue = defaultValue; }
    std::string RuntimeValueJson() const override {
        JsonWriter writer;
        Writing to{writer, Dialect::Save};
        TypeOf<Value>().Write(&runtimeValue, to);
        return std::move(writer.text);
    }
};
template <class T>
struct DescriptionOf<RemoteConfig_SO<T>> : Description<RemoteConfig_SO<T>> {
    void Members() override { this->Field("defaultValue", &RemoteConfig_SO<T>::defaultValue); }
};

// What arrives as JSON.
template <class T>
class RemoteConfig_Class_SO : public RemoteConfig_SO<T> {
public:
    using typename RemoteConfig_SO<T>::Value;
    // What arrives is read into the record that is there: members that it does not name stay. That record is the default one,
    // so a later reset does not bring the authored values back.
    bool usePopulate = false;

    void SetValue(const std::string& text) override {
        const Json json = Json::Parse(text);
        if (json.IsNull()) throw JsonError("a value was expected", json.Line());
        Value fresh{};
        Read(fresh, json);  // the whole of it, before anything is changed
        if (usePopulate) Read(this->runtimeValue, json);
        else this->runtimeValue = fresh;
    }

private:
    static void Read(Value& value, const Json& json) {
        Reading by{Dialect::Save};
        TypeOf<Value>().Read(&value, json, by);
    }
};
template <class T>
struct DescriptionOf<RemoteConfig_Class_SO<T>> : Description<RemoteConfig_Class_SO<T>> {
    void Members() override {
        this->template Base<RemoteConfig_SO<T>>();
        this->Field("usePopulate", &RemoteConfig_Class_SO<T>::usePopulate);
    }
};

// The same, compressed.
template <class T>
class RemoteConfig_CompressedClass_SO : public RemoteConfig_Class_SO<T> {
public:
    void SetValue(const std::string& text) override { RemoteConfig_Class_SO<T>::SetValue(CompressionHelper::DeCompress(text)); }
};

class RemoteConfig_Bool_SO : public RemoteConfig_SO<bool> {
public:
    // "1", "true", "t", "yes", "y", "on" and their opposites, or an empty text for false. Any other text changes nothing.
    void SetValue(const std::string& text) override;
};
class RemoteConfig_int_SO : public RemoteConfig_SO<int> {
public:
    void SetValue(const std::string& text) override;
};
class RemoteConfig_float_SO : public RemoteConfig_SO<float> {
public:
    void SetValue(const std::string& text) override;
};
class RemoteConfig_string_SO : public RemoteConfig_SO<std::string> {
public:
    void SetValue(const std::string& text) override { runtimeValue = text; }
};
class RemoteConfig_DateTime_SO : public RemoteConfig_Class_SO<DateTime> {};
class RemoteConfig_AnimationCurve_SO : public RemoteConfig_Class_SO<Curve> {
public:
    void SetValue(const std::string& text) override;
    std::string RuntimeValueJson() const override;
};

// All of them, by their keys.
class RemoteConfigHolder_SO : public DataAsset {
public:
    List<Ref<RemoteConfig_Base_SO>> remoteConfigVariables;

    const List<Ref<RemoteConfig_Base_SO>>& RemoteConfigVariables() const { return remoteConfigVariables; }
    void Init();  // all values become their defaults
    void OnLoaded() override { Init(); }

    Ref<RemoteConfig_Base_SO> TryGetByKey(const std::string& key) const;  // empty when there is none
    // Throws std::out_of_range for an unknown key, and std::bad_cast for a value of another type.
    template <class T>
    const RemoteValue<T>& GetValue(const std::string& key) const {
        return dynamic_cast<const RemoteConfig_SO<T>&>(*fastRuntimeData.At(key)).GetValue();
    }

private:
    OrderedMap<std::string, Ref<RemoteConfig_Base_SO>> fastRuntimeData;
};
