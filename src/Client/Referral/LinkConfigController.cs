/*
 * Provides the links for inviting friends, with built-in values that a server configuration can
 * replace. At login the cached version is sent along; an answer with a version has its links saved
 * as a configuration file, and then the cached version moves on. getLinkConfig later loads the
 * file of that version.
 */
namespace Duzu;

/// <summary>The links that players send to their friends. The server can replace them.</summary>
public sealed class LinkConfig
{
    private const string ShortLinks = ConstantsDuzu.TOKKARA_LINK + "go/";

    public int version { get; set; }
    public string inviteNow1Link { get; set; } = ShortLinks + "I7Ig/InstallNow1";
    public string pid { get; set; } = "refer_n_invite";
    public string campaign { get; set; } = "refer_n_invite";
}

public sealed class LinkConfigController : WeakSingleTon<LinkConfigController>
{
    private LinkConfig linkConfig = new();
    private bool configInit;

    /// <summary>The shipped links until those of the server have been read.</summary>
    public LinkConfig getLinkConfig()
    {
        // Version 0 means that nothing was saved yet, so the built-in links stay.
        if (!configInit && DuzuCache.LinkConfigVersion > 0)
            ConfigurationController.Instance.LoadConfigurationAsString("LinkConfiguration", $"{DuzuCache.LinkConfigVersion}", LoadLinkConfigAction);
        return linkConfig;
    }

    internal void LoadLinkConfigAction(string? config)
    {
        if (string.IsNullOrEmpty(config)) return;
        try
        {
            linkConfig = Records.ReadTyped<LinkConfig>(config) ?? throw new InvalidDataException("file config null");
            // Set only after a successful read: empty or broken text keeps the current links, and
            // the next getLinkConfig asks for the file again.
            configInit = true;
        }
        catch (Exception exception)
        {
            TWLogger.LogException(new InvalidDataException("FATAL: LinkConfigController Deserialize link config deerialize fail: " + exception.Message, exception));
        }
    }
}

public static partial class LoginSteps
{
    public static readonly bool AskForLinks = Params.Add(form => form["linkConfigVersion"] = $"{DuzuCache.LinkConfigVersion}");
    public static readonly bool Links = Login.Add(answer =>
    {
        var links = answer.user.Node["linkConfig"];
        var version = links["version"].Int;
        // The version is stored in the callback of the save, not before, because getLinkConfig
        // uses it to name the file to load.
        if (version > 0) ConfigurationController.Instance.SaveConfigurationFile($"{DuzuCache.LinkConfigVersion}", $"{version}", links, "LinkConfiguration", _ => DuzuCache.LinkConfigVersion = version);
    });
}
