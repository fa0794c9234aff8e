namespace Duzu;

public sealed class PagesFeature : Feature
{
    public override void AddLoginParams(Dictionary<string, string> form) => form["lqConfigVersion"] = $"{DuzuCache.GlobalLqConfigVersion}";

    public override void OnSettled(UserGetResponse answer)
    {
        var pages = answer.user.Node["dynamicLqPageConfig"];
        if (!pages.Exists) return;
        var version = pages["version"].Int;
        if (version > 0)
            ConfigurationController.Instance.SaveConfigurationFile($"{DuzuCache.GlobalLqConfigVersion}", $"{version}", pages,
                "DynamicLocalisationConfiguration", _ => DuzuCache.GlobalLqConfigVersion = version);
        DynamicLqController.Instance.checkAndDownloadLqPages(Records.Read<DynamicLqPageConfig>(pages));
    }
}
