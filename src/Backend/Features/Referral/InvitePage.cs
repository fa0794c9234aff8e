using System.Net;
using System.Security.Cryptography;
using System.Text;
using Duzu.Backend.Api;
using Engine;

namespace Duzu.Backend.Referral;

/// <summary>Links that friends send each other open in any browser. This page hands them to the game.</summary>
public sealed class InvitePage : Feature
{
    private const string Path = "/invite.html";
    /// <summary>What such a link can ask for: somebody's code, a private table, what is sealed.</summary>
    private static readonly string[] keys_ = ["r", "prc", "ced"];

    public override void Map(Routes routes) => routes.Endpoints.MapGet(Path, (HttpContext context) =>
    {
        var query = string.Join('&',
            keys_.Where(context.Request.Query.ContainsKey).Select(key => $"{key}={Uri.EscapeDataString(context.Request.Query[key].ToString())}"));
        var link = WebUtility.HtmlEncode("tokkara://open?" + query);
        return Results.Content($$"""
            <!doctype html><html lang="en"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
            <meta http-equiv="refresh" content="0;url={{link}}"><title>Duzu</title>
            <style>body{font:600 22px sans-serif;background:#3B2552;color:#FFF3DC;display:grid;place-items:center;height:100vh;margin:0}
            a{background:#FF9236;color:#3B1D12;padding:20px 44px;border-radius:32px;text-decoration:none}</style>
            <a href="{{link}}">Open Duzu</a></html>
            """, "text/html; charset=utf-8");
    });

    /// <summary>Another address is another version.</summary>
    public override void OnLogin(ApiCall call, JSONNode user)
    {
        var page = $"http://{call.Host}{Path}";
        var version = BitConverter.ToInt32(SHA256.HashData(Encoding.UTF8.GetBytes(page))) & int.MaxValue;
        if (call["linkConfigVersion"] == $"{version}") return;
        (user["linkConfig"] = JSONNode.Object())["version"] = version;
        user["linkConfig"]["baseTokkaraLink"] = page;
    }
}
