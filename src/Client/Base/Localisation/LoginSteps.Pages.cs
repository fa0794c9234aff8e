/*
 * Sends the cached version of the text pages with the login form, and hands pages found in the
 * answer to DynamicLqController.
 */
namespace Duzu;

public static partial class LoginSteps
{
    public static readonly bool AskForPages = Params.Add(form => form["lqConfigVersion"] = $"{DuzuCache.GlobalLqConfigVersion}");
    public static readonly bool PagesOfTexts = Settled.Add(answer =>
    {
        var pages = answer.user.Node["dynamicLqPageConfig"];
        if (!pages.Exists) return;
        var version = pages["version"].Int;
        // Only a positive version is saved and, through the callback, cached; the pages are handed
        // on either way.
        if (version > 0)
            ConfigurationController.Instance.SaveConfigurationFile($"{DuzuCache.GlobalLqConfigVersion}", $"{version}", pages, "DynamicLocalisationConfiguration", _ => DuzuCache.GlobalLqConfigVersion = version);
        DynamicLqController.Instance.checkAndDownloadLqPages(Records.Read<DynamicLqPageConfig>(pages));
    });
}
