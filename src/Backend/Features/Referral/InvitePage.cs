using Microsoft.AspNetCore.WebUtilities;

namespace Duzu.Backend.Referral;

/// <summary>Shows a page that hands links to the game which friends send each other: they open in any browser.</summary>
public sealed class InvitePage(WebPages pages) : Feature
{
    private const string Path = "/invite.html";
    /// <summary>The keys of what such a link can ask for: somebody's code, a private table, or something encrypted.</summary>
    private static readonly string[] keys_ = ["r", "prc", "ced"];

    public override void Map(Routes routes) => routes.Endpoints.MapGet(Path, (HttpContext context) =>
    {
        // Links that tell where players come from have the game's own within them.
        var inner = QueryHelpers.ParseQuery(context.Request.Query["af_dp"].ToString().Split('?')[^1]);
        var query = string.Join('&', from key in keys_
                                     let value = context.Request.Query.TryGetValue(key, out var said) ? said : inner.GetValueOrDefault(key)
                                     where value.Count > 0
                                     select $"{key}={Uri.EscapeDataString($"{value}")}");
        return pages.Show(context.Request, "INVITE_PAGE_OPEN", "tokkara://open?" + query);
    });

    /// <summary>Tells clients the address of this page, to which all links lead that players share. The version changes with the address.</summary>
    public override void OnLogin(ApiCall call, JSONNode user)
    {
        var links = JSONNode.Object();
        foreach (var link in new[] { "baseTokkaraLink", "baseReferralLink", "inviteNow1Link", "inviteNow2Link" }) links[link] = $"http://{call.Host}{Path}";
        var version = DocumentVersion.Number($"{links}");
        if (call["linkConfigVersion"] == $"{version}") return;
        links["version"] = version;
        user["linkConfig"] = links;
    }
}
