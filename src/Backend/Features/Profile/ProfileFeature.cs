/*
 * Shows players to each other and lets them change name, country and picture. Pictures numbered
 * above PlayerStore.Avatars are lent: OnClip notes when the loan ends, Change lets the player wear
 * the picture while the loan runs, and Borrow remembers the ordinary one worn before. Nothing runs
 * when a loan ends; the next login compares the times and puts the ordinary picture back.
 * LentAvatars carries this state between the calls.
 */
using System.Text.RegularExpressions;

namespace Duzu.Backend.Profile;

public sealed class LentAvatars : PlayerState
{
    /// <summary>When each lent picture goes back, in milliseconds since 1970.</summary>
    public Dictionary<int, long> until = [];
    /// <summary>The picture that the player has again when a lent one goes back.</summary>
    public int own;

    /// <summary>
    /// A picture that was never lent has no entry, reads as 0 and so counts as not lent.
    /// </summary>
    internal bool IsLent(int avatar) => until.GetValueOrDefault(avatar) > ServerTime.Now.ToUnixTimeMilliseconds();
}

/// <summary>What others see of a player, as the player wants it.</summary>
public sealed partial class ProfileFeature(PlayerStore players, Receipts receipts, Items items, PlayerPictures pictures, PlayerStates states, PlayerCodes codes,
    Friendships friends, Features features) : Feature
{
    private const int MostAtOnce = 50;

    /// <summary>The number of pictures, behind the ordinary ones, that are lent to players for a clip.</summary>
    public const int Lent = 4;
    /// <summary>
    /// Added to a time in milliseconds, so it has to be in milliseconds too.
    /// </summary>
    private const long LentFor = 7 * ServerTime.Day;
    private const string Clip = "duzu_profile_ads";

    public override void Map(Routes routes)
    {
        routes.Choose("/user/changePlayerProfile", Change);
        routes.Read("/user/profiles", FindMany);
        routes.Read("/user/profile", Find);
    }

    private JSONNode Find(ApiCall call)
    {
        var (pid, asked) = (call.Pid, call.Read<FindProfile>());
        // Who has blocked the player isn't found by a code.
        var other = asked.otherRefCode == null ? asked.otherPid
            : codes.FindOwner(asked.otherRefCode) is { } owner && !friends.HasBlocked(owner, pid) ? owner
            : null;
        // The answer stays empty for an unknown code, a missing player or an owner who has blocked
        // the asker, so the asker can't tell these cases apart.
        var answer = JSONNode.Object();
        // Computer players have no past.
        if (other != null && players.Find(other) is { } player) (answer["profileMeta"], answer["z"]) = (ProfileOf(player), "p");
        return answer;
    }

    private JSONNode ProfileOf(Player player)
    {
        var looks = items.LooksOf(player.Pid);
        var model = new PlayerProfileModel
        {
            pid = player.Pid, name = player.Name, country = player.Country, avatar = player.Avatar, xp = player.Xp, earnings = player.Earnings,
            captures = player.Captures,
            played = player.GamesPlayed, won = player.GamesWon, l = player.Level,
            streak = player.Games.streak, bestStreak = player.Games.bestStreak, things = looks.Used, levels = looks.Levels,
            NameVisual = NameLooks.RankOf(features.FindNameLook(player.Pid)),
        };
        (model.gw1, model.gw2, model.gw4) = (WinsAt(GameType.TYPE_1v1), WinsAt(GameType.TYPE_2v2), WinsAt(GameType.TYPE_4p));
        var profile = Records.ToNode(model);
        // The features get the finished node, not the model, so what they add to it is part of the
        // answer.
        features.Tell(feature => feature.OnProfile(player, profile));
        return profile;

        int WinsAt(GameType type) => player.Games.won.GetValueOrDefault((int)type);
    }

    private ProfilesResponse FindMany(ApiCall call)
    {
        _ = call.Pid;
        // Duplicates go first: they would take up places among the fifty, and make ToDictionary
        // below throw. Ids beyond the fiftieth are dropped, and appear neither as found nor as
        // missing.
        string[] asked = [.. call.Read<FindProfiles>().pids.Split(',').Distinct().Take(MostAtOnce)];
        var found = asked.Select(players.Find).OfType<Player>().ToDictionary(player => player.Pid, player => Records.ToNode(Describe(player)));
        return new() { profiles = found, missing = [.. asked.Except(found.Keys)] };
    }

    private UserProfileData Describe(Player player) => new()
    {
        pid = player.Pid, name = player.Name, country = player.Country, avatar = player.Avatar, level = player.Level,
        coins = player.Coins, lastActive = friends.LastSeen(player.Pid),
        picture = player.Avatar == ChangeProfile.OwnPicture ? pictures.NameOf(player.Pid) : "",
        NameVisual = NameLooks.RankOf(features.FindNameLook(player.Pid)),
    };

    [GeneratedRegex("^[A-Z]{2,3}$")]
    private static partial Regex Country();

    private ChangeProfileResponse Change(ApiCall call)
    {
        var (player, wish) = (call.Player, call.Read<ChangeProfile>());
        // A name that is absent or that the client didn't change keeps the stored one, which then
        // skips the check below.
        var name = wish.snAvatarName == null || wish.snAvatarName == wish.oldName ? player.Name : PlayerNames.Clean(wish.snAvatarName);
        // Guests may change their picture alone.
        if (name != player.Name && !PlayerNames.IsFree(name)) throw new ApiException(ReturnCode.BadParams, "Nobody can have that name");
        // A country that isn't two or three capital letters is ignored rather than refused: the
        // stored one stays, and the answer tells the client so.
        var country = wish.country != wish.oldCountry && Country().IsMatch(wish.country) ? wish.country : player.Country;
        var avatar = wish.snAvatarId != wish.oldAvatar && wish.snAvatarId is > 0 or ChangeProfile.OwnPicture ? wish.snAvatarId : player.Avatar;
        // Must come before SetProfile: Borrow throws if the loan has ended, and then name and
        // country stay unchanged as well.
        if (avatar > PlayerStore.Avatars && avatar != player.Avatar) Borrow(player, avatar);
        players.SetProfile(player.Pid, name, avatar, country);
        return new() { name = name, country = country, rcpt = receipts.Issue(player.Pid) };
    }

    private void Borrow(Player player, int avatar)
    {
        var lent = states.Read<LentAvatars>(player.Pid);
        if (!lent.IsLent(avatar)) throw new ApiException(ReturnCode.BadParams, "The picture isn't lent to the player");
        // Whoever already wears a lent picture keeps the remembered one. Going from ordinary
        // picture 5 to a lent one and then to another lent one leaves own at 5, not at the first
        // lent picture.
        if (player.Avatar > PlayerStore.Avatars) return;
        lent.own = player.Avatar;
        states.Save(lent);
    }

    public override bool OnClip(ApiCall call, string placement, IReadOnlyDictionary<string, string> parameters)
    {
        if (placement != Clip) return false;
        // A missing or unreadable number is refused like one out of range. Only the Lent numbers
        // right after the ordinary pictures pass.
        if (!int.TryParse(parameters.GetValueOrDefault(LentAvatarsLogin.Parameter), out var avatar)
            || avatar is <= PlayerStore.Avatars or > PlayerStore.Avatars + Lent)
            throw new ApiException(ReturnCode.BadParams, "The picture isn't one to lend");
        var lent = states.Read<LentAvatars>(call.Pid);
        // Counts from now and replaces the old end: a second clip with two days left gives seven
        // days, not nine.
        lent.until[avatar] = ServerTime.Now.ToUnixTimeMilliseconds() + LentFor;
        states.Save(lent);
        return true;
    }

    public override void OnLogin(ApiCall call, JSONNode user)
    {
        var (player, lent) = (call.Player, states.Read<LentAvatars>(call.Pid));
        // Uses own, which Borrow saved before the lent picture was first worn.
        if (player.Avatar > PlayerStore.Avatars && !lent.IsLent(player.Avatar)) players.SetProfile(player.Pid, player.Name, lent.own, player.Country);
        // Loans that have ended are sent too, as their entries stay in the dictionary.
        user.AddPart(new LentAvatarsLogin
        {
            ltvAdProfileGrantDuration = LentFor, adAvatarTimer = lent.until.ToDictionary(one => $"{one.Key}", one => one.Value),
        });
    }
}
