using Duzu.Backend.Players;

namespace Duzu.Backend.Games;

// What a game earns is worth the time that people need for it, and accounts cost nothing: only what strangers have really played pays.
public sealed partial class GameTable
{
    /// <summary>Milliseconds. Nobody sees what has happened, throws or moves, and sees that in less.</summary>
    private const long Fastest = 600;
    /// <summary>A line that falters brings several throws at once.</summary>
    private const long Lag = 3000;
    /// <summary>From then on it isn't chance that two meet.</summary>
    private const int MostMeetings = 3;

    /// <summary>Who has come by the table's id: chance alone brings strangers together.</summary>
    private readonly HashSet<string> called_ = [];
    /// <summary>People in this game who aren't among strangers.</summary>
    private readonly HashSet<string> arranged_ = [];
    /// <summary>Everybody has their stake back, and there is nothing to learn: what new accounts begin with isn't for their friends.</summary>
    private bool isForFun_;
    /// <summary>People's throws and moves in this game, and how long they took.</summary>
    private long deeds_, deedsTook_, lastDeedAt_;

    private bool HasStrangers => players_.Any(player => !player.IsABot && !arranged_.Contains(player.Pid));
    private bool IsTooFast => !Kind.IsTutorial && deeds_ * Fastest > deedsTook_ + Lag;

    /// <summary>The text that tells players why they play for fun, or meet nobody; empty for most games.</summary>
    internal string Note => isForFun_ ? Kind.IsPrivate || called_.Count > 0 ? "STAKES_BACK_NEWCOMER" : "STAKES_BACK_MET"
        : Kind is { HasCode: false, IsTutorial: false } && players_.Any(player => server_.Players.Find(player.Pid) is { } person && !MeetsOthers(Kind, person))
            ? StakesNote.Computer
            : "";

    /// <summary>Whoever puts more on a game than others may win from them plays against the computer.</summary>
    internal static bool MeetsOthers(TableKind kind, Player player) => kind is { HasCode: false, IsTutorial: false } && kind.Bet <= player.Games.MostToLose;

    /// <summary>Features count what the player does here.</summary>
    internal bool Pays(LocalGamePlayer player) => !IsTooFast && (player.IsABot ? HasStrangers : !arranged_.Contains(player.Pid));

    /// <summary>Has something to lose that others could have given it.</summary>
    private bool IsNew(string pid) => server_.Players.Find(pid) is { Games: var games } && (!games.IsKnown || games.MostToLose < Kind.Bet);

    private bool IsRegular(string pid) => server_.Players.Find(pid) is not { Games.IsRegular: false };

    /// <summary>The game begins: who has met whom by chance?</summary>
    private void FindStrangers()
    {
        (deeds_, deedsTook_, lastDeedAt_) = (0, 0, thread_.MillisecondsNow);
        string[] people = [.. players_.Where(player => !player.IsABot).Select(player => player.Pid)];
        arranged_.Clear();
        arranged_.UnionWith(people.Where(pid => IsArranged(pid, [.. people.Where(other => other != pid)])));
        isForFun_ = !HasStrangers && (people.Any(IsNew) || !Kind.IsPrivate && called_.Count == 0);
        if (isForFun_) PawnXp = 0;
    }

    private bool IsArranged(string pid, string[] others)
    {
        // Partners who come by code play against the computer; a tournament draws who meets.
        if (Kind.HasCode || Kind.Match != null) return Kind.IsPrivate;
        // Of two, the other one must have told the id.
        return called_.Contains(pid) || others.Any(other => called_.Contains(other) && (Kind.Seats == 2 || server_.Friends.AreFriends(pid, other)))
            || others.Length > 0 && others.All(other => server_.Friends.MeetingsOf(pid, other).Today >= MostMeetings);
    }

    private bool HasNewOpponent(LocalGamePlayer player) => players_.Any(other =>
        other != player && !(Kind.Mode == GameType.TYPE_2v2 && other.TeamId == player.TeamId)
        && (other.IsABot
            ? server_.Players.Find(player.Pid) is { Games.hasMetComputer: false }
            : server_.Friends.MeetingsOf(player.Pid, other.Pid).Games == 0));

    /// <summary>By the table's own time. The computer takes its own.</summary>
    internal void CountDeed(LocalGamePlayer player)
    {
        var now = thread_.MillisecondsNow;
        if (!player.IsABot) (deeds_, deedsTook_) = (deeds_ + 1, deedsTook_ + now - lastDeedAt_);
        lastDeedAt_ = now;
    }
}
