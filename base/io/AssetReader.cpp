#include "base/io/AssetReader.h"

#include "base/io/Encrypter.h"
#include "base/port/Config.h"
#include "base/port/strings/Localisation.h"
#include "base/port/strings/StringUtil.h"
#include "host/Assets.h"
#include "host/Device.h"

#include <atomic>

namespace tarvex::AssetReader {
namespace {

constexpr Text kDensityFolders[] = {u"drawable-ldpi/", u"drawable-mdpi/", u"drawable-hdpi/",
                                    u"drawable-xhdpi/"};

constexpr int kDensityClass = [] {
    const int dpi = ToInt(host::device::kDensity * 160 + 0.5f);
    return dpi < 140 ? 0 : dpi < 190 ? 1 : dpi < 250 ? 2 : 3;
}();

std::atomic<bool> isScrambled = false;

std::string AssetName(const Text& file) {
    return Concat(u"Data/", Config::ROOT_FOLDER, Config::ConvertExtension(file).Trim()).ToUtf8();
}

std::optional<Bytes> LoadFirst(const Text& folder, const Text& file) {
    for (const Text& variant : GetAccessFilesList(file)) {
        if (std::optional<Bytes> data = host::assets::Load(AssetName(Concat(folder, variant)))) return data;
    }
    return std::nullopt;
}

std::vector<Text> LanguageFolders() {
    const Localisation& localisation = GetLocalisation();
    std::vector<Text> folders;
    if (localisation.UseResourceLanguage()) folders = localisation.GetLanguagePackFolders();
    folders.push_back(localisation.GetFolder());
    for (Text& folder : folders)
        folder = Concat(folder, u"/");
    folders.emplace_back(u"");
    return folders;
}

}  // namespace

void SetSecurity(bool encrypt) {
    isScrambled = encrypt;
}

bool Exist(const Text& file) {
    return host::assets::Exists(AssetName(file));
}

std::optional<Bytes> GetData(const Text& file) {
    std::optional<Bytes> data = LoadFirst(u"", file);
    const bool isShipped = Config::DEBUG && file == u"save.bytes";
    if (data && isScrambled && !isShipped && !file.Contains(u"/") &&
        (file.EndsWith(u".dat") || file.EndsWith(u".bytes")))
        Encrypter::Decode(*data);
    return data;
}

Ref<ByteArrayInputStream> GetInputStream(const Text& file) {
    if (!Exist(file)) return nullptr;
    std::optional<Bytes> data = GetData(file);
    return data ? Make<ByteArrayInputStream>(std::move(*data)) : nullptr;
}

std::optional<Bytes> GetCustomResource(const Text& folder, const Text& file) {
    return LoadFirst(Concat(folder.Replace(u"\\", u"/"), u"/"), file.Replace(u"\\", u"/"));
}

std::vector<Text> GetAccessFilesList(const Text& file) {
    std::vector<Text> parts = StringUtil::Split(Config::ConvertExtension(file), u"/");
    if (parts.empty()) return {};
    const Text name = parts.back();
    TextBuilder directory;
    for (std::size_t i = 0; i + 1 < parts.size(); ++i)
        directory.Add(parts[i]).Add(u'/');

    std::vector<Text> densities;
    for (int i = kDensityClass; i < 4; ++i)
        densities.push_back(kDensityFolders[i]);
    for (int i = kDensityClass - 1; i >= 0; --i)
        densities.push_back(kDensityFolders[i]);
    densities.emplace_back(u"");

    const std::vector<Text> languages = LanguageFolders();
    std::vector<Text> files;
    for (const Text& density : densities) {
        for (const Text& language : languages)
            files.push_back(Concat(directory.Build(), density, language, name));
    }
    return files;
}

}  // namespace tarvex::AssetReader
