using System.Collections.Concurrent;
using Microsoft.IdentityModel.JsonWebTokens;
using Microsoft.IdentityModel.Protocols;
using Microsoft.IdentityModel.Protocols.OpenIdConnect;

namespace Duzu.Backend.Accounts;

/// <summary>Who somebody is at a provider.</summary>
internal sealed record Identity(string Provider, string Subject)
{
    /// <summary>The player's friends at the provider; null when the player hasn't allowed the provider to name them.</summary>
    public IReadOnlyList<string>? Friends { get; init; }
    /// <summary>The token with which the game asks the provider what the player allows, and for the names of friends.</summary>
    public string FriendsToken { get; init; } = "";
    /// <summary>The player's picture at the provider; null when there is none.</summary>
    public byte[]? Picture { get; init; }
}

/// <summary>
/// The providers where players have accounts to sign in with, by OpenID Connect. One without an issuer is played by <see cref="TestSignIn"/>.
/// </summary>
[Service]
public sealed class Providers(ContentFiles content)
{
    internal const string FriendsScope = "friends";
    private const int LargestPicture = 512 << 10;

    /// <param name="FriendsUrl">The address where games ask for names: "/me/friends" and "/me/permissions" lie below it.</param>
    internal sealed record Provider(string Name, string Issuer, string ClientId, string ClientSecret, bool TellsFriends = false, string FriendsUrl = "")
    {
        public string Scope => TellsFriends ? "openid profile " + FriendsScope : "openid profile";
    }

    private readonly Content<Dictionary<string, Provider>> all_ = content.Open<Dictionary<string, Provider>>("signIn");
    private readonly ConcurrentDictionary<string, ConfigurationManager<OpenIdConnectConfiguration>> known_ = new();
    private readonly HttpClient http_ = new() { Timeout = TimeSpan.FromSeconds(10) };

    internal Provider Find(string id) => all_.Always.GetValueOrDefault(id) ?? throw new ApiException(ReturnCode.BadParams, "There is no such provider");

    /// <summary>The provider that knows who is whose friend; empty when none does.</summary>
    public string Social => all_.Always.FirstOrDefault(provider => provider.Value.TellsFriends).Key ?? "";

    /// <summary>The id by which the provider knows this game; empty when there is no such provider.</summary>
    public string ClientIdOf(string id) => all_.Always.GetValueOrDefault(id)?.ClientId ?? "";

    /// <summary>The address where games ask the provider for friends; empty where there is none.</summary>
    internal string FriendsUrl(string id, string host) => Find(id) is { Issuer: "" } ? TestSignIn.Issuer(id, host) : Find(id).FriendsUrl;

    /// <param name="host">The address of this back end.</param>
    public SignInPage Describe(string id, string host)
    {
        var (provider, about) = (Find(id), Ask(id, host).GetAwaiter().GetResult());
        return new() { url = about.AuthorizationEndpoint, clientId = provider.ClientId, scope = provider.Scope };
    }

    private async Task<OpenIdConnectConfiguration> Ask(string id, string host)
    {
        var issuer = Find(id).Issuer is { Length: > 0 } set ? set.TrimEnd('/') : TestSignIn.Issuer(id, host);
        var provider = known_.GetOrAdd(issuer, _ => new($"{issuer}/.well-known/openid-configuration", new OpenIdConnectConfigurationRetriever(),
            new HttpDocumentRetriever(http_) { RequireHttps = !new Uri(issuer).IsLoopback }));
        // One asks for all, and the others wait for their turn.
        using var late = new CancellationTokenSource(http_.Timeout);
        try { return await provider.GetConfigurationAsync(late.Token).WaitAsync(late.Token); }
        catch (OperationCanceledException) { throw new TimeoutException($"{issuer} doesn't answer"); }
    }

    /// <summary>Exchanges a sign-in's code for the provider's word on who has signed in. Anything that isn't right is refused.</summary>
    internal Identity Exchange(SignInProof proof, string host) => Exchange(proof, Find(proof.provider), host).GetAwaiter().GetResult();

    private async Task<Identity> Exchange(SignInProof proof, Provider provider, string host)
    {
        var about = await Ask(proof.provider, host);
        var form = new Dictionary<string, string>
        {
            ["grant_type"] = "authorization_code", ["code"] = proof.code, ["code_verifier"] = proof.code_verifier, ["redirect_uri"] = proof.redirect_uri,
            ["client_id"] = provider.ClientId,
        };
        if (provider.ClientSecret.Length > 0) form["client_secret"] = provider.ClientSecret;
        using var answer = await http_.PostAsync(about.TokenEndpoint, new FormUrlEncodedContent(form));
        var told = JSONNode.ParseOrNone(await answer.Content.ReadAsStringAsync());
        var read = await new JsonWebTokenHandler().ValidateTokenAsync(told["id_token"].Text, new()
        {
            ValidIssuer = about.Issuer, ValidAudience = provider.ClientId, IssuerSigningKeys = about.SigningKeys,
        });
        if (read is not { IsValid: true, SecurityToken: JsonWebToken { Subject.Length: > 0 } word }
            || !word.TryGetPayloadValue("nonce", out string nonce) || nonce != proof.nonce)
            throw new ApiException(ReturnCode.Error, "SIGN_IN_FAILED");
        // An answer that names no scope allows all that was asked for.
        var scope = told.Has("scope") ? told["scope"].Text : provider.Scope;
        var tellsFriends = scope.Split(' ').Contains(FriendsScope);
        return new(proof.provider, word.Subject)
        {
            FriendsToken = provider.TellsFriends ? told["access_token"].Text : "",
            Friends = tellsFriends ? [.. word.Claims.Where(claim => claim.Type == FriendsScope).Select(claim => claim.Value)] : null,
            Picture = word.TryGetPayloadValue("picture", out string address) ? await FetchPicture(address, new(about.Issuer)) : null,
        };
    }

    /// <summary>Fetches a player's picture; null when that fails, so that nobody is kept from signing in for lack of it.</summary>
    private async Task<byte[]?> FetchPicture(string address, Uri issuer)
    {
        if (!Uri.TryCreate(address, UriKind.Absolute, out var uri) || uri.Scheme != Uri.UriSchemeHttps && uri.Authority != issuer.Authority) return null;
        try
        {
            using var answer = await http_.GetAsync(uri, HttpCompletionOption.ResponseHeadersRead);
            if (!answer.IsSuccessStatusCode || answer.Content.Headers.ContentType?.MediaType?.StartsWith("image/", StringComparison.Ordinal) != true)
                return null;
            await answer.Content.LoadIntoBufferAsync(LargestPicture);
            return await answer.Content.ReadAsByteArrayAsync();
        }
        catch (Exception exception) when (exception is HttpRequestException or OperationCanceledException) { return null; }
    }
}
