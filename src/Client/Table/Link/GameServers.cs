namespace Duzu;

/// <summary>Knows on which game server a match is played, and the next one when it can't be reached.</summary>
public sealed class GameServers(GameController match, GameConnectionHandler link)
{
    private bool ShouldCountDomainError { get; set; } = true;

    /// <summary>Whether the join goes round several addresses, secure ones among them.</summary>
    public bool HasWssAddress { get; private set; }

    private static int WssVariant => ExperimentController.Variant(ExperimentNames.DUZU_ENABLE_WSS);
    private static BaseConfiguration Configuration => ConfigurationController.Instance.BaseConfiguration;
    private static bool IsDomainTrusted => DuzuCache.DomainErrorCount < Configuration.GetMaxWssError();

    /// <summary>Whether the server's domain is tried first, without encryption.</summary>
    public static bool ShouldEnableCloudfrontPriority() => WssVariant == 4 && IsDomainTrusted;
    /// <summary>Whether the server's domain is tried first, encrypted and then plain.</summary>
    public static bool ShouldEnableDomainAddressPriorityHack() => WssVariant == 3 && IsDomainTrusted;

    /// <summary>The tournament's own server, when the match to be joined belongs to a tournament that has one.</summary>
    private ServerMapping? TournamentServer =>
        match.GetTournamentGameMetaInfo() is { IsTournament: true, GameServerMapping: { } server } && server.host.Length + server.sslHost.Length > 0
            ? server
            : null;

    /// <summary>The addresses of the tournament's own server, in the order in which they are tried; null when there is a single one.</summary>
    public List<string>? TournamentGameAddresses { get; private set; }

    /// <summary>The address for a new join. Also sets up the list of addresses that retries go through.</summary>
    public string GetLiveServerAddressForGame(int retryCount) =>
        TournamentServer is { } server ? GetTournamentAddress(server.host, server.sslHost, retryCount) : GetLiveServerAddress();

    private string GetTournamentAddress(string ipAddress443, string wssDomainAddress, int retryCount)
    {
        HasWssAddress = WssVariant >= 2 && wssDomainAddress.Length > 0;
        TournamentGameAddresses = HasWssAddress ? GetRound(ipAddress443, wssDomainAddress) : null;
        return GetCurrentLiveServerAddressForGame(retryCount);
    }

    /// <summary>The address for a new join that isn't a tournament's.</summary>
    public string GetLiveServerAddress()
    {
        if (UserController.GetCurrentUser() is not { } user) return "";
        var start = match.Start.Values;
        var address = user.GetLiveServerAddress(start.RuleType, start.GameType, start.BetAmount, false);
        var domain = user.GetLiveServerAddress(start.RuleType, start.GameType, start.BetAmount, true);
        HasWssAddress = WssVariant >= 2 && domain.Length > 0;
        if (address.Length == 0) TW.StatsController.CountV2("debug", 1, "game_start_error", "addr_not_found");
        // An invitation's address is good for one join.
        user.InviteLiveServerAddress = user.InviteSslServerAddress = "";
        if (!HasWssAddress)
        {
            if (start.RoomId.Length == 0 && DuzuCache.IsFallbackServerActive && user.FallbackGS.Length > 0) address = user.FallbackGS;
            else (address, DuzuCache.IsFallbackServerActive) = (checkAndModifyPort(address, false), false);
        }
        TW.StatsController.CountV2("debug", 1, "server_addr", "final", address, domain);
        user.CurrentLiveServerAddress = address;
        user.CurrentLiveServerAddresses = HasWssAddress ? GetRound(address, domain) : [];
        return GetCurrentLiveServerAddress(0);
    }

    private static List<string> GetRound(string address, string domain)
    {
        var plainDomain = domain.Replace("wss:", "ws:");
        List<string> numbered = address.Length > 0 ? [address, checkAndModifyPort(address, true)] : [];
        if (ShouldEnableCloudfrontPriority()) return [plainDomain, .. numbered, domain];
        if (ShouldEnableDomainAddressPriorityHack()) return [domain, plainDomain, .. numbered];
        return [.. numbered, domain];
    }

    /// <summary>The address with port 80 in place of 443, while 443 is switched off.</summary>
    /// <param name="force">Whether to use port 80 in any case.</param>
    public static string checkAndModifyPort(string liveServerAddress, bool force) =>
        liveServerAddress.Contains(":443") && (force || Configuration.IsSocket443DisabledValid())
            ? liveServerAddress[..liveServerAddress.LastIndexOf(':')] + ":80"
            : liveServerAddress;

    public string GetCurrentLiveServerAddressForGame(int attempt)
    {
        if (TournamentServer is not { } server) return GetCurrentLiveServerAddress(attempt);
        return TournamentGameAddresses is { Count: > 0 } round ? round[attempt % round.Count] : server.host;
    }

    /// <summary>The address for an attempt. The first attempt takes the address that answered last, the next ones follow in the list.</summary>
    private string GetCurrentLiveServerAddress(int attempt)
    {
        if (UserController.GetCurrentUser() is not { } user) return "";
        if (user.CurrentLiveServerAddresses is not { Count: > 0 } round) return user.CurrentLiveServerAddress;
        if (attempt != 0) IncrementWsErrorForStats();
        return round[((attempt + user.LastServerConnectedIndex) % round.Count + round.Count) % round.Count];
    }

    public void IncrementWsErrorForStats()
    {
        if (Network.Reachability == Reachability.NotReachable || UserController.GetCurrentUser() is not { CurrentLiveServerAddresses.Count: > 0 }) return;
        if (link.GetConnectionType() == ConnectionType.WS_80) DuzuCache.Ws80ErrorCount++;
        if (link.GetConnectionType() == ConnectionType.WS_443) DuzuCache.WsErrorCount++;
    }

    /// <summary>
    /// Notes that a line is open. One to a domain clears the count of the domain's errors. One to another address counts, once, as an error of the domain that
    /// should have been used.
    /// </summary>
    public void ResetWssErrorStats()
    {
        if (Network.Reachability == Reachability.NotReachable) return;
        if (link.GetConnectionType() is ConnectionType.DOMAIN_WS or ConnectionType.DOMAIN_WSS) DuzuCache.DomainErrorCount = 0;
        else if (ShouldCountDomainError && (ShouldEnableCloudfrontPriority() || ShouldEnableDomainAddressPriorityHack()))
        {
            DuzuCache.DomainErrorCount++;
            TW.StatsController.CountV2("debug", 1, "wss_error", $"{DuzuCache.DomainErrorCount}", link.GetLastTriedServerAddress());
        }
        ShouldCountDomainError = false;
    }

    /// <summary>Remembers which address in the list let the player in; -1 when the address isn't in it.</summary>
    public void RememberServer()
    {
        if (UserController.GetCurrentUser() is { CurrentLiveServerAddresses: { Count: > 0 } round } user)
            user.LastServerConnectedIndex = round.IndexOf(link.GetAddressToCurrentConnection());
    }
}
