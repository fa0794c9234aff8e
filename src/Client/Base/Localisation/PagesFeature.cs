/*
 * Sends the cached version of the text pages at login, then gives the answer's pages to
 * TakeConfiguration with two callbacks: one caches the version as a number, the other passes the
 * document to DynamicLqController.
 */
namespace Duzu;

public sealed class PagesFeature : Feature
{
    public override void AddLoginParams(Dictionary<string, string> form) => form["lqConfigVersion"] = $"{DuzuCache.GlobalLqConfigVersion}";

    public override void OnSettled(UserGetResponse answer)
    {
        var pages = answer.user.Node["dynamicLqPageConfig"];
        ConfigurationController.Instance.TakeConfiguration(DynamicLqController.ConfigName, pages, pages["version"].Text,
            $"{DuzuCache.GlobalLqConfigVersion}", version => DuzuCache.GlobalLqConfigVersion = ((JSONNode)version).Int,
            document => DynamicLqController.Instance.checkAndDownloadLqPages(Records.Read<DynamicLqPageConfig>(document)));
    }
}
