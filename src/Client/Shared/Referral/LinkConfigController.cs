namespace Duzu;

/// <summary>
/// The links that players send to their friends, with the values that tell where a newcomer has come from. The server can replace each.
/// </summary>
public sealed class LinkConfig
{
    private const string ShortLinks = ConstantsDuzu.TOKKARA_LINK + "go/";

    /// <summary>
    /// The links in texts that players share: the first one with results of games and for co-op events, the second one with leaderboards and leagues.
    /// </summary>
    public string inviteNow1Link = ShortLinks + "I7Ig/InstallNow1", inviteNow2Link = ShortLinks + "I7Ig/InstallNow2";
    public string baseReferralLink = ShortLinks + "KXbA", baseTokkaraLink = ConstantsDuzu.TOKKARA_LINK + "invite.html";
    public string af_xp = "referral", pid = "refer_n_invite", campaign = "refer_n_invite", isRetargeting = "true", afChannel = "refer_n_invite";
}

public sealed class LinkConfigController : WeakSingleTon<LinkConfigController>
{
    private LinkConfig linkConfig = new();

    public LinkConfig getLinkConfig() => linkConfig;

    internal void Take(JSONNode links) => linkConfig = Records.Read<LinkConfig>(links);
}
