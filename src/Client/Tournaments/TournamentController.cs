namespace Duzu;

/// <summary>A platform that runs tournaments of this game.</summary>
public interface ITournamentProvider
{
    /// <summary>Its part of a login.</summary>
    void OnUserGetResponse(JSONNode node);
    /// <summary>The player has checked in for a match that is about to begin.</summary>
    bool IsTournamentMatchToStart();
    /// <summary>Forgets the player.</summary>
    void Reset();
}

/// <summary>The way to every tournament platform. <see cref="TournamentProviders"/> has them under the names that the server calls them by; after a reload it is empty.</summary>
public sealed class TournamentController : AbstractController<TournamentController>
{
    public Dictionary<string, ITournamentProvider> TournamentProviders { get; } = [];

    public void OnUserGetResponse(JSONNode tournamentData)
    {
        foreach (var (name, provider) in TournamentProviders)
            if (tournamentData.Has(name)) provider.OnUserGetResponse(tournamentData[name]);
    }

    public bool IsTournamentMatchToStart() => TournamentProviders.Values.Any(provider => provider.IsTournamentMatchToStart());

    public override void Reset()
    {
        foreach (var provider in TournamentProviders.Values) provider.Reset();
        base.Reset();
    }
}

public static partial class LoginSteps
{
    public static readonly bool Tournaments = Extended.Add(answer => TournamentController.Instance.OnUserGetResponse(answer.dataNode["tournamentData"]));
}
