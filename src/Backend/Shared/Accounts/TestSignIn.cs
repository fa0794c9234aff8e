/*
 * Plays an OpenID Connect provider with the authorization code flow. ShowAccounts serves the page,
 * Choose turns the posted form into a code and redirects to the game, and Exchange swaps that code
 * for a signed id token and an access token. With the access token, Friends, People and
 * Permissions find the same Grant again. Codes, sessions and the signing key live in this object's
 * memory only, so a restart ends them, while the friends come from the identities table.
 */
using System.Globalization;
using System.Net;
using System.Security.Cryptography;
using System.Text;
using Microsoft.AspNetCore.WebUtilities;
using Microsoft.IdentityModel.JsonWebTokens;
using Microsoft.IdentityModel.Tokens;

namespace Duzu.Backend.Accounts;

/// <summary>
/// Stands in for the providers on this machine, by a page in the browser where anybody signs in as whoever they like. All else works as with a real provider,
/// so that only the issuer differs.
/// </summary>
public sealed class TestSignIn(Providers providers, Database database) : Feature
{
    /// <summary>
    /// What one sign-in has settled. Choose makes it and keeps it under the code; Exchange compares
    /// ClientId, RedirectUri and Challenge with what the caller sends, then keeps the same object
    /// under the access token, where TellsFriends decides what the friend calls reveal.
    /// </summary>
    private sealed record Grant(string Provider, string Subject, string ClientId, string RedirectUri, string Nonce, string Challenge, bool TellsFriends);

    /// <summary>
    /// The query parameters that ShowAccounts copies into hidden fields and Choose reads back from
    /// the form. One that is missing here would reach Choose empty.
    /// </summary>
    private static readonly string[] asked_ = ["client_id", "redirect_uri", "state", "nonce", "code_challenge"];

    /// <summary>
    /// Exchange removes a code as it reads it, so a minute need only cover the redirect and the
    /// back end's call.
    /// </summary>
    private readonly Tickets<Grant> codes_ = new(TimeSpan.FromMinutes(1));
    /// <summary>
    /// Sessions are looked up again and again, but a lookup doesn't prolong them: the hour runs
    /// from the exchange.
    /// </summary>
    private readonly Tickets<Grant> sessions_ = new(TimeSpan.FromHours(1));
    /// <summary>
    /// Made anew with each instance, so a token signed before a restart doesn't match the key that
    /// is served after it. The KeyId goes out with the key as its kid, by which a validator picks
    /// the key for a token.
    /// </summary>
    private readonly ECDsaSecurityKey key_ = new(ECDsa.Create(ECCurve.NamedCurves.nistP256)) { KeyId = "local" };

    internal static string Issuer(string provider, string host) => $"http://{host}/signin/{provider}";
    /// <summary>
    /// Needs the route value "provider", so it works only for endpoints within the group that Map
    /// creates.
    /// </summary>
    private static string Issuer(HttpContext context) => Issuer((string)context.Request.RouteValues["provider"]!, context.Request.Host.Value!);

    public override void Map(Routes routes)
    {
        var pages = routes.Endpoints.MapGroup("/signin/{provider}");
        pages.MapGet("/.well-known/openid-configuration", Metadata);
        pages.MapGet("/keys", () =>
        {
            var key = JsonWebKeyConverter.ConvertFromECDsaSecurityKey(key_);
            // The fields are named one by one so that only the public half of the key goes out.
            return Results.Json(new { keys = new[] { new { kty = key.Kty, crv = key.Crv, x = key.X, y = key.Y, kid = key.KeyId } } });
        });
        pages.MapGet("/authorize", ShowAccounts);
        pages.MapPost("/authorize", Choose).DisableAntiforgery();
        pages.MapPost("/token", Exchange).DisableAntiforgery();
        pages.MapGet("/", People);
        pages.MapGet("/me/friends", Friends);
        pages.MapGet("/me/permissions", Permissions);
        pages.MapGet("/pictures/{account}", (string account) => Results.Bytes(TestPicture.Of(account), "image/bmp"));
    }

    private static IResult Metadata(HttpContext context) => Results.Json(new Dictionary<string, string>
    {
        ["issuer"] = Issuer(context), ["authorization_endpoint"] = Issuer(context) + "/authorize", ["token_endpoint"] = Issuer(context) + "/token",
        ["jwks_uri"] = Issuer(context) + "/keys",
    });

    /// <summary>Whether an address is that of a game on this machine: codes go to no other.</summary>
    private static bool IsGame(string address) => Uri.TryCreate(address, UriKind.Absolute, out var uri) && uri is { Scheme: "http", IsLoopback: true };

    private IResult ShowAccounts(HttpContext context, string provider)
    {
        // The checks come before anything is shown. Only S256 will do, since Exchange compares the
        // challenge with a SHA-256 hash, and a plain challenge would fail there.
        var query = context.Request.Query;
        if (!IsGame(query["redirect_uri"].ToString()) || query["code_challenge_method"] != "S256" || query["response_type"] != "code")
            return Results.BadRequest("This isn't a request of the game");
        var kept = string.Concat(asked_.Select(name => $"""<input type="hidden" name="{name}" value="{WebUtility.HtmlEncode(query[name])}">"""));
        // The page's address holds the state and the nonce; this keeps it out of the Referer
        // header of requests to other origins, such as the game's.
        context.Response.Headers["Referrer-Policy"] = "same-origin";
        // Find throws for an unknown provider. The choice about friends appears only when the
        // request's scope asks for them; without it the form has no "friends" field, and Choose
        // takes that as a no.
        return Results.Content(Page.Replace("{provider}", WebUtility.HtmlEncode(providers.Find(provider).Name)).Replace("{kept}", kept)
            .Replace("{friends}", query["scope"].ToString().Split(' ').Contains(Providers.FriendsScope) ? FriendsChoice : ""), "text/html; charset=utf-8");
    }

    private IResult Choose(HttpContext context, string provider)
    {
        var form = context.Request.Form;
        // The text field and the pressed button are both called "account", and the browser posts
        // them in page order, so the last one counts. A click on Ada posts "" and "Ada"; Cancel
        // posts an empty value last and so wins over a typed name.
        var (address, account) = (form["redirect_uri"].ToString(), form["account"].LastOrDefault()?.Trim() ?? "");
        // Checked again, because the address has come back from the browser in a form field.
        if (!IsGame(address)) return Results.BadRequest("This isn't a request of the game");
        // The state goes back with a refusal as well as with a code, so that the game can match
        // the answer to its request. The account is lower-cased for the code, which makes "Ada"
        // and "ada" one subject.
        var answer = new Dictionary<string, string?> { ["state"] = form["state"] };
        if (account.Length == 0) answer["error"] = "access_denied";
        else
            answer["code"] = codes_.Issue(new(provider, account.ToLowerInvariant(), form["client_id"].ToString(), address, form["nonce"].ToString(),
                form["code_challenge"].ToString(), form.ContainsKey("friends")));
        return Results.Redirect(QueryHelpers.AddQueryString(address, answer));
    }

    /// <summary>The friends at the test provider, where everybody knows each other.</summary>
    private List<string> FriendsOf(Grant grant) => database.Query("SELECT subject FROM identities WHERE provider = $provider AND subject <> $subject",
        row => row.GetString(0), ("$provider", grant.Provider), ("$subject", grant.Subject));

    /// <summary>
    /// Null for a missing or malformed header, an unknown or expired token, and a token from
    /// another provider's sign-in; callers answer each with 401.
    /// </summary>
    private Grant? FindSession(HttpContext context, string provider) =>
        context.Request.Headers.Authorization.ToString().Split(' ') is ["Bearer", var token] && sessions_.Find(token) is { } grant && grant.Provider == provider
            ? grant
            : null;

    /// <summary>
    /// A player who has declined still gets a normal answer, with the status "declined"; 401 means
    /// only that there is no session.
    /// </summary>
    private IResult Permissions(HttpContext context, string provider) => FindSession(context, provider) is not { } grant ? Results.Unauthorized()
        : Results.Json(new { data = new[]
        {
            new { permission = "public_profile", status = "granted" },
            new { permission = "user_friends", status = grant.TellsFriends ? "granted" : "declined" },
        } });

    /// <summary>
    /// Ids that aren't friends are left out without an error: "ben,zed" gives only ben if zed has
    /// never signed in. Intersect also drops repeated ids, which would make ToDictionary throw.
    /// </summary>
    private IResult People(HttpContext context, string provider, string ids) => FindSession(context, provider) is not { } grant ? Results.Unauthorized()
        : Results.Json((grant.TellsFriends ? FriendsOf(grant) : []).Intersect(ids.Split(',')).ToDictionary(friend => friend, PersonOf));

    private static object PersonOf(string friend) => new { id = friend, name = CultureInfo.InvariantCulture.TextInfo.ToTitleCase(friend) };

    /// <summary>Tells friends, one page after the other, as such services do.</summary>
    private IResult Friends(HttpContext context, string provider, int limit = 25, string after = "")
    {
        if (FindSession(context, provider) is not { } grant) return Results.Unauthorized();
        // At least one, so that page[^1] below exists whenever friends remain beyond the page.
        limit = Math.Max(1, limit);
        // The filter and the sorting must use the same ordinal order, since the cursor is the last
        // id of the page before; otherwise pages would skip or repeat friends.
        var friends = (grant.TellsFriends ? FriendsOf(grant) : []).Where(friend => string.CompareOrdinal(friend, after) > 0)
            .Order(StringComparer.Ordinal).ToArray();
        // With ada, ben and chandra and a limit of 2, the first page holds ada and ben, and its
        // next address ends in "after=ben". The second holds chandra, and next is null because 1 >
        // 1 is false.
        var page = friends.Take(limit).ToArray();
        return Results.Json(new
        {
            data = page.Select(PersonOf),
            paging = new { cursors = new { after = page.LastOrDefault(after) }, next = friends.Length > page.Length
                ? $"{Issuer(context)}/me/friends?limit={limit}&after={Uri.EscapeDataString(page[^1])}"
                : null },
        });
    }

    /// <summary>Exchanges a code for the word on who has signed in. A code works once, and only for the client that began the sign-in.</summary>
    private IResult Exchange(HttpContext context, string provider)
    {
        var form = context.Request.Form;
        // Hashed and encoded as the client did it when it began the sign-in, so only the holder of
        // the verifier can match the stored challenge.
        var challenge = WebEncoders.Base64UrlEncode(SHA256.HashData(Encoding.UTF8.GetBytes(form["code_verifier"].ToString())));
        // Take runs first, so a code is used up even when one of the later comparisons fails.
        if (codes_.Take(form["code"].ToString()) is not { } grant || grant.Provider != provider || grant.Challenge != challenge
            || grant.RedirectUri != form["redirect_uri"] || grant.ClientId != form["client_id"])
            return Results.Json(new { error = "invalid_grant" }, statusCode: StatusCodes.Status400BadRequest);
        // Providers.Exchange compares the nonce with that of its own sign-in and fetches the
        // picture from the address given here. The five minutes limit the id token only; the
        // access token lives as long as its session.
        var token = new JsonWebTokenHandler { TokenLifetimeInMinutes = 5 }.CreateToken(new SecurityTokenDescriptor
        {
            Issuer = Issuer(context), Audience = grant.ClientId,
            SigningCredentials = new(key_, SecurityAlgorithms.EcdsaSha256),
            Claims = new Dictionary<string, object>
            {
                ["sub"] = grant.Subject, ["nonce"] = grant.Nonce,
                ["picture"] = $"{Issuer(context)}/pictures/{Uri.EscapeDataString(grant.Subject)}",
                [Providers.FriendsScope] = grant.TellsFriends ? FriendsOf(grant) : [],
            },
        });
        // The scope names what the player has allowed, not what was asked for. Providers reads it
        // to tell a refusal, where Friends becomes null, from an empty list of friends.
        return Results.Json(new { id_token = token, access_token = sessions_.Issue(grant), scope = grant.TellsFriends
            ? "openid profile " + Providers.FriendsScope
            : "openid profile" });
    }

    /// <summary>
    /// A plain raw string, so the braces of the styles are harmless; ShowAccounts replaces
    /// {provider}, {kept} and {friends}. The form has no action and posts to its own address, where
    /// Choose answers. The text field must stay ahead of the named buttons, because Choose takes
    /// the last "account".
    /// </summary>
    private const string Page = """
        <!doctype html><html lang="en"><meta charset="utf-8"><meta name="viewport" content="width=device-width"><title>{provider}: local test sign-in</title>
        <style>
          * { box-sizing: border-box } body { margin: 0; min-height: 100vh; display: grid; place-items: center; padding: 24px;
            background: radial-gradient(circle at 50% 20%, #6b2f5f, #2b1029 75%); font: 17px/1.45 system-ui, sans-serif; color: #4a1b3c }
          form { width: min(440px, 100%); padding: 28px 32px 32px; border-radius: 28px; background: #fff6e4;
              border: 4px solid #e9bc6b; box-shadow: 0 18px 50px #0007; display: grid; gap: 14px }
          .badge { justify-self: start; padding: 4px 14px; border-radius: 99px; background: #b3401f; color: #fff; font-size: 14px; font-weight: 700 }
          h1 { margin: 0; font-size: 28px; line-height: 1.2 } p { margin: 0; font-size: 15px } h2 { margin: 8px 0 0; font-size: 16px }
          button, input[type=text] { font: inherit; color: inherit; height: 54px; padding: 0 18px;
              border-radius: 16px; border: 2px solid #e6cfa4; background: #fff; min-width: 0 }
          button { cursor: pointer; font-weight: 700 } button:hover { border-color: #ef7b2d } :focus-visible { outline: 3px solid #ef7b2d; outline-offset: 1px }
          .who { display: flex; align-items: center; gap: 14px; text-align: left }
          .who i { width: 36px; height: 36px; border-radius: 50%; display: grid; place-items: center; color: #fff; font-style: normal }
          .own { display: grid; grid-template-columns: 1fr auto; gap: 10px } .own button { background: #2f8f7f; border-color: #237265; color: #fff }
          label { display: flex; gap: 12px; align-items: start; padding: 12px 14px; border-radius: 16px; background: #fbe7c2; font-size: 15px }
          label input { width: 20px; height: 20px; margin: 1px 0 0; accent-color: #2f8f7f; flex: none }
          .cancel { background: none; border-color: transparent; height: 40px; font-weight: 400; text-decoration: underline }
        </style>
        <form method="post">
          {kept}
          <span class="badge">Local test sign-in</span>
          <h1>Sign in to Duzu with {provider}</h1>
          <p>This page comes from the game's server on this computer and stands in for {provider}. No real account is used, and there is no password.</p>
          {friends}
          <h2>Who are you?</h2>
          <div class="own"><input type="text" name="account" placeholder="Any name" aria-label="Any name" maxlength="40"
              autocomplete="off" autofocus><button>Sign in</button></div>
          <button class="who" name="account" value="Ada"><i style="background:#c2477f">A</i>Ada</button>
          <button class="who" name="account" value="Ben"><i style="background:#3d7fc4">B</i>Ben</button>
          <button class="who" name="account" value="Chandra"><i style="background:#d98a1f">C</i>Chandra</button>
          <button class="cancel" name="account" value="">Cancel</button>
        </form>
        """;

    /// <summary>
    /// Browsers don't post an unchecked box, so Choose tests only whether "friends" is there; its
    /// value doesn't matter.
    /// </summary>
    private const string FriendsChoice =
        """
        <label><input type="checkbox" name="friends" value="yes" checked>
        Duzu may see who my friends here are, to find those who play, too. (Here everybody knows each other.)</label>
        """;
}
