/*
 * Signs players in through OpenID Connect with the authorization code flow. Describe tells the
 * game which page to open, and Exchange later trades the code from that page for an identity. Both
 * go through Ask, which finds a provider's endpoints and keys from its published configuration and
 * keeps one manager per issuer. Both also block until the network has answered.
 */
using System.Collections.Concurrent;
using Duzu.Backend.Api;
using Duzu.Backend.Store;
using Engine;
using Microsoft.IdentityModel.JsonWebTokens;
using Microsoft.IdentityModel.Protocols;
using Microsoft.IdentityModel.Protocols.OpenIdConnect;
using Microsoft.IdentityModel.Tokens;

namespace Duzu.Backend.Accounts;

/// <summary>Who somebody is at a provider.</summary>
internal sealed record Identity(string Provider, string Subject)
{
    /// <summary>Whom they know there, where the provider tells it.</summary>
    public IReadOnlyList<string> Friends { get; init; } = [];
}

/// <summary>Where players sign in with accounts they have elsewhere, by OpenID Connect. A provider without an issuer is played by <see cref="TestSignIn"/>.</summary>
[Service]
public sealed class Providers(ContentFiles content)
{
    /// <summary>
    /// An empty Issuer leads to TestSignIn, and an empty ClientSecret is left out of the request.
    /// </summary>
    internal sealed record Provider(string Name, string Issuer, string ClientId, string ClientSecret);

    private readonly Content<Dictionary<string, Provider>> all_ = content.Open<Dictionary<string, Provider>>("signIn");
    /// <summary>
    /// By issuer, not by provider: the local issuer contains the host, so each host has its own
    /// entry. The managers hold on to the configuration and renew it themselves.
    /// </summary>
    private readonly ConcurrentDictionary<string, ConfigurationManager<OpenIdConnectConfiguration>> known_ = new();
    private readonly HttpClient http_ = new() { Timeout = TimeSpan.FromSeconds(10) };

    internal Provider Find(string id) => all_.Always.GetValueOrDefault(id) ?? throw new ApiException(ReturnCode.BadParams, "There is no such provider");

    /// <param name="host">Where this back end is.</param>
    public SignInPage Describe(string id, string host)
    {
        var (provider, about) = (Find(id), Ask(id, host).GetAwaiter().GetResult());
        return new() { url = about.AuthorizationEndpoint, clientId = provider.ClientId, scope = "openid" };
    }

    private Task<OpenIdConnectConfiguration> Ask(string id, string host)
    {
        // Without the trim, an issuer that ends in a slash would get two before ".well-known".
        var issuer = Find(id).Issuer is { Length: > 0 } set ? set.TrimEnd('/') : TestSignIn.Issuer(id, host);
        // Plain http is allowed on this machine alone, which is what the local provider uses.
        return known_.GetOrAdd(issuer, _ => new($"{issuer}/.well-known/openid-configuration", new OpenIdConnectConfigurationRetriever(),
            new HttpDocumentRetriever(http_) { RequireHttps = !new Uri(issuer).IsLoopback })).GetConfigurationAsync(CancellationToken.None);
    }

    /// <summary>Changes the code for the provider's word on who has signed in. Anything that isn't right is refused.</summary>
    internal Identity Exchange(SignInProof proof, string host) => Exchange(proof, Find(proof.provider), host).GetAwaiter().GetResult();

    private async Task<Identity> Exchange(SignInProof proof, Provider provider, string host)
    {
        var about = await Ask(proof.provider, host);
        // The verifier and the redirect address have to belong to the request that the code came
        // from, since the provider compares them.
        var form = new Dictionary<string, string>
        {
            ["grant_type"] = "authorization_code", ["code"] = proof.code, ["code_verifier"] = proof.code_verifier, ["redirect_uri"] = proof.redirect_uri, ["client_id"] = provider.ClientId,
        };
        if (provider.ClientSecret.Length > 0) form["client_secret"] = provider.ClientSecret;
        using var answer = await http_.PostAsync(about.TokenEndpoint, new FormUrlEncodedContent(form));
        // A refused code needs no branch of its own: without a valid token the checks below fail.
        var token = JSONNode.ParseOrNone(await answer.Content.ReadAsStringAsync())["id_token"].Text;
        // Checks signature, issuer and audience, and by default also that the token hasn't
        // expired.
        var read = await new JsonWebTokenHandler().ValidateTokenAsync(token, new() { ValidIssuer = about.Issuer, ValidAudience = provider.ClientId, IssuerSigningKeys = about.SigningKeys });
        // The nonce ties the token to this sign-in, so that a valid token from another one is
        // refused.
        var isTheirs = read is { IsValid: true, SecurityToken: JsonWebToken { Subject.Length: > 0 } word } && word.TryGetPayloadValue("nonce", out string nonce) && nonce == proof.nonce;
        // A list in the token comes as one claim for each entry, hence the filter by type.
        if (isTheirs && read.SecurityToken is JsonWebToken told) return new(proof.provider, told.Subject) { Friends = [.. told.Claims.Where(claim => claim.Type == "friends").Select(claim => claim.Value)] };
        throw new ApiException(ReturnCode.Error, "SIGN_IN_FAILED");
    }
}
