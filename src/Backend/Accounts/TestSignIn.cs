/*
 * Acts as an OpenID Connect provider for each name under /signin, so that Providers can use it
 * like any other. Its configuration leads to the remaining addresses. ShowAccounts shows the page
 * and carries the request along in hidden fields, Choose turns the chosen name into a code and
 * sends the browser back to the game, and Exchange trades that code for a signed token. Codes and
 * key live in memory, so a sign-in has to end at the instance where it began.
 */
using System.Collections.Concurrent;
using System.Net;
using System.Security.Cryptography;
using System.Text;
using Duzu.Backend.Api;
using Duzu.Backend.Store;
using Microsoft.AspNetCore.WebUtilities;
using Microsoft.IdentityModel.JsonWebTokens;
using Microsoft.IdentityModel.Tokens;

namespace Duzu.Backend.Accounts;

/// <summary>
/// Plays the providers on this machine: a page in the browser where anybody is whoever they say. All else is as with real ones,
/// so that nothing but the issuer changes with them.
/// </summary>
public sealed class TestSignIn(Providers providers, Database database) : Feature
{
    /// <summary>
    /// What Choose knew when it gave out the code. Exchange compares all but the subject and the
    /// nonce, and those two go into the token.
    /// </summary>
    private sealed record Grant(string Provider, string Subject, string ClientId, string RedirectUri, string Nonce, string Challenge);

    /// <summary>
    /// The fields that have to survive the page. Choose reads them from its form, so one that is
    /// missing here would arrive empty there.
    /// </summary>
    private static readonly string[] asked_ = ["client_id", "redirect_uri", "state", "nonce", "code_challenge"];

    private readonly Tickets<Grant> codes_ = new(TimeSpan.FromMinutes(1));
    /// <summary>
    /// The curve has to fit the ES256 signature in Exchange. The id goes into both token and key
    /// list, by which a reader finds the right key.
    /// </summary>
    private readonly ECDsaSecurityKey key_ = new(ECDsa.Create(ECCurve.NamedCurves.nistP256)) { KeyId = "local" };

    /// <summary>
    /// Providers.Ask builds its address with this too. Both must agree, as the issuer in the token
    /// is compared with the one in the configuration.
    /// </summary>
    internal static string Issuer(string provider, string host) => $"http://{host}/signin/{provider}";
    /// <summary>
    /// Takes the host from the request, so the addresses are ones that the asker can reach in the
    /// same way.
    /// </summary>
    private static string Issuer(HttpContext context) => Issuer((string)context.Request.RouteValues["provider"]!, context.Request.Host.Value!);

    public override void Map(Routes routes)
    {
        var pages = routes.Endpoints.MapGroup("/signin/{provider}");
        pages.MapGet("/.well-known/openid-configuration", Describe);
        pages.MapGet("/keys", () =>
        {
            var key = JsonWebKeyConverter.ConvertFromECDsaSecurityKey(key_);
            // Picks the public members by name, as the converted key also holds the private one.
            return Results.Json(new { keys = new[] { new { kty = key.Kty, crv = key.Crv, x = key.X, y = key.Y, kid = key.KeyId } } });
        });
        pages.MapGet("/authorize", ShowAccounts);
        pages.MapPost("/authorize", Choose).DisableAntiforgery();
        pages.MapPost("/token", Exchange).DisableAntiforgery();
    }

    private static IResult Describe(HttpContext context) => Results.Json(new Dictionary<string, string>
    {
        ["issuer"] = Issuer(context), ["authorization_endpoint"] = Issuer(context) + "/authorize", ["token_endpoint"] = Issuer(context) + "/token", ["jwks_uri"] = Issuer(context) + "/keys",
    });

    /// <summary>Codes go to games on this machine only.</summary>
    private static bool IsGame(string address) => Uri.TryCreate(address, UriKind.Absolute, out var uri) && uri is { Scheme: "http", IsLoopback: true };

    private IResult ShowAccounts(HttpContext context, string provider)
    {
        var query = context.Request.Query;
        // Refuses before anything is shown. Exchange can check a verifier by SHA-256 only, so no
        // other challenge method will do.
        if (!IsGame(query["redirect_uri"].ToString()) || query["code_challenge_method"] != "S256" || query["response_type"] != "code") return Results.BadRequest("This isn't a request of the game");
        // The values come from the address and go into attributes, where a quotation mark would
        // end the attribute if it weren't encoded.
        var kept = string.Concat(asked_.Select(name => $"""<input type="hidden" name="{name}" value="{WebUtility.HtmlEncode(query[name])}">"""));
        // The page's address contains the whole request, which the browser then doesn't pass on to
        // other origins.
        context.Response.Headers["Referrer-Policy"] = "same-origin";
        // The provider goes in first, so a "{provider}" within the request's own values stays as
        // it is. Both forms get the hidden fields, as Replace changes each occurrence.
        return Results.Content(Page.Replace("{provider}", WebUtility.HtmlEncode(providers.Find(provider).Name)).Replace("{kept}", kept), "text/html; charset=utf-8");
    }

    private IResult Choose(HttpContext context, string provider)
    {
        var form = context.Request.Form;
        var (address, account) = (form["redirect_uri"].ToString(), form["account"].ToString().Trim());
        // Checked again, because the form is a request of its own and needn't hold what
        // ShowAccounts has seen.
        if (!IsGame(address)) return Results.BadRequest("This isn't a request of the game");
        // The state goes back with a code as well as with an error, so that the game can match the
        // answer to its request.
        var answer = new Dictionary<string, string?> { ["state"] = form["state"] };
        // Cancel sends an empty name, and spaces alone count as one after the trim. Other names
        // are put in lower case, so "Ada" and "ada" are the same account.
        if (account.Length == 0) answer["error"] = "access_denied";
        else answer["code"] = codes_.Issue(new(provider, account.ToLowerInvariant(), form["client_id"].ToString(), address, form["nonce"].ToString(), form["code_challenge"].ToString()));
        // Adds to a query that the address may already have.
        return Results.Redirect(QueryHelpers.AddQueryString(address, answer));
    }

    /// <summary>Here everybody knows each other.</summary>
    private List<string> FriendsOf(Grant grant) => database.Query("SELECT subject FROM identities WHERE provider = $provider AND subject <> $subject",
        row => row.GetString(0), ("$provider", grant.Provider), ("$subject", grant.Subject));

    /// <summary>A code is worth something once, and only to who began.</summary>
    private IResult Exchange(HttpContext context, string provider)
    {
        var form = context.Request.Form;
        // The same sum that the game did for its challenge: SHA-256 of the verifier, in Base64 for
        // addresses. Whoever has seen just the challenge can't work out the verifier.
        var challenge = WebEncoders.Base64UrlEncode(SHA256.HashData(Encoding.UTF8.GetBytes(form["code_verifier"].ToString())));
        // Take stands first, so the code is taken even when a later comparison fails. Whatever
        // doesn't match, the answer is the same.
        if (codes_.Take(form["code"].ToString()) is not { } grant || grant.Provider != provider || grant.Challenge != challenge || grant.RedirectUri != form["redirect_uri"] || grant.ClientId != form["client_id"])
            return Results.Json(new { error = "invalid_grant" }, statusCode: StatusCodes.Status400BadRequest);
        // Has to pass Providers.Exchange, which looks for this issuer, the client as audience, a
        // subject and the nonce. The friends become one claim each when they are read.
        var token = new JsonWebTokenHandler().CreateToken(new SecurityTokenDescriptor
        {
            Issuer = Issuer(context), Audience = grant.ClientId, Expires = DateTime.UtcNow.AddMinutes(5), SigningCredentials = new(key_, SecurityAlgorithms.EcdsaSha256),
            Claims = new Dictionary<string, object> { ["sub"] = grant.Subject, ["nonce"] = grant.Nonce, ["friends"] = FriendsOf(grant) },
        });
        return Results.Json(new { id_token = token });
    }

    /// <summary>
    /// Plain text with Replace, since the styles are full of braces. The forms name no action, so
    /// they post to the address they were shown at. Buttons and text field are all called
    /// "account", and a form sends just the button that was pressed, so Choose gets a single name.
    /// </summary>
    private const string Page = """
        <!doctype html><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>{provider}: local test sign-in</title>
        <style>
          body { margin: 0; min-height: 100vh; display: grid; place-items: center; background: #3b1838; font: 18px system-ui, sans-serif; color: #4a1b3c }
          form { box-sizing: border-box; width: min(440px, 94vw); padding: 32px; border-radius: 28px; background: #fff6e4; display: grid; gap: 14px }
          h1 { margin: 0; font-size: 26px } p { margin: 0; line-height: 1.45 } b { color: #b3401f }
          button, input { font: inherit; padding: 14px 18px; border-radius: 16px; border: 2px solid #e6cfa4; background: #fff; color: inherit; text-align: left }
          button { cursor: pointer } button:hover, button:focus { border-color: #ef7b2d } .own { display: grid; grid-template-columns: 1fr auto; gap: 10px } .own input { min-width: 0 }
        </style>
        <form method="post">
          <h1>{provider}</h1>
          <p><b>Local test sign-in.</b> This page comes from the game's server on this computer. It stands in for {provider}: no real account is used, and there is no password.</p>
          {kept}
          <button name="account" value="Ada">Ada</button>
          <button name="account" value="Ben">Ben</button>
          <button name="account" value="Chandra">Chandra</button>
          <button name="account" value="">Cancel</button>
        </form>
        <form method="post" class="own">{kept}<input name="account" placeholder="Another name" aria-label="Another name" required maxlength="40"><button>Sign in</button></form>
        """;
}
