/*
 * Tells clients about the team event and answers what they ask over the socket. Hear picks the
 * answer by URI, and Send builds it within a database change and sends it unless it is null. Tell
 * and TellTeam wait until the current change is done, so that they report its outcome. EventOf
 * puts together the configuration, the standing, the people and the open rewards, with versions
 * and wheel names derived from the content itself, so that clients notice when it changes.
 */
using Duzu.Backend.Vantor;
using static Duzu.PacketConstants;

namespace Duzu.Backend.CoOp;

// What clients hear of it.
public sealed partial class CoOps
{
    /// <summary>
    /// How many of the player's latest other seasons LeftOfEarlierSeasons keeps, even with nothing
    /// left in them.
    /// </summary>
    private const int KeptSeasons = 3;

    /// <summary>
    /// Turn compares this with the name that the client sends, and WheelFor hands out the wheel
    /// under it, so all of them have to build it here.
    /// </summary>
    private string WheelOf(LiveSeason season) => $"{season.Id}-{Describe(PlanOf(season.Number).Wheel).config_key}";

    public void Hear(string pid, string uri, JSONNode asked)
    {
        switch (uri)
        {
            case ROUTER_URI.SERVICE_CONNECT: Tell(pid); break;
            case ROUTER_URI.URI_FEATURE_GET:
                // Holds the versions of the configuration that the client has. A missing list
                // becomes an empty one, since null tells EventOf to leave the configuration out.
                var known = Records.Read<GlobalTeamVantorPacketPayload>(asked).EI ?? [];
                Send(pid, ROUTER_URI.URI_FEATURE_GET_ACK, () =>
                {
                    if (Enter(pid) is { } member) return EventOf(member, known);
                    // The event has ended while nothing reached the player.
                    Tell(pid);
                    return null;
                });
                break;
            case GlobalTeamUri.Update:
                var wish = Records.Read<GlobalTeamUpdatePacketParams>(asked);
                Send(pid, GlobalTeamUri.UpdateAck, () =>
                {
                    // A link with the key of the current event lets a newcomer in before they have
                    // played enough games.
                    var member = Enter(pid, isWanted: wish.PlayerIds is [_, var key] && key == Now?.KeyOf());
                    var code = member == null ? TeamUpdateStatusCode.TeamNotFoundError : Update(member, wish);
                    // A player whom a link has brought into the event knows of no team yet.
                    if (member != null && wish.TeamId.Length == 0) Tell(pid);
                    // The member was read before Update, but their team id still holds: Join keeps
                    // the team of the player who asks and moves the others into it. TeamOf
                    // therefore finds the people as they are after the merge.
                    return new GlobalTeamUpdateAckPacket
                    {
                        TeamId = wish.TeamId, Code = $"{(int)code}", UpdateType = wish.UpdateType, PlayerIds = wish.PlayerIds,
                        TeamParticipantInfo = member == null ? null : PeopleOf(TeamOf(member), member),
                    };
                });
                break;
        }
    }

    /// <summary>
    /// Building an answer can write too, as Enter may create a team and a member, so it runs inside
    /// a change.
    /// </summary>
    private void Send<T>(string pid, string uri, Func<T?> tell) where T : class => ops.Database.Change(() =>
    {
        if (tell() is { } told) ops.Send(pid, () => new VantorWsRouterMessage<T>(Uri, uri, told));
    });

    /// <summary>Tells which team the player is in, and what waits from earlier seasons.</summary>
    public void Tell(string pid) => ops.Database.AfterChange(() => Send(pid, ROUTER_URI.SERVICE_CONNECT_ACK, () =>
    {
        // Rewards of earlier seasons are told even if the player has no part in a current event;
        // Teams then gets no entry.
        var told = new GlobalTeamServiceConnectAck { Results = new() { CoOp = LeftOfEarlierSeasons(pid) } };
        // Members sorts by the time of joining the event, so the first person is the host, and a
        // merge can bring in another one.
        if (Enter(pid) is { } member) told.Teams[TeamOf(member).Key] = new()
        {
            TeamName = SeasonOf(member.Season).Id, maxTeamSize = Rules.Seats, HostPid = TeamOf(member).People[0].Pid,
            UniqueId = TeamOf(member).Key,
        };
        return told;
    }));

    /// <summary>Tells the player unasked how their team stands. Their client knows the event's configuration already.</summary>
    private void TellTeam(string pid) =>
        ops.Database.AfterChange(() => Send(pid, ROUTER_URI.URI_FEATURE_GET_ACK, () => Enter(pid) is { } member ? EventOf(member, null) : null));

    /// <summary>
    /// Leaves out the player whose turn caused the news, as they read the standing in their own
    /// answer.
    /// </summary>
    private void TellOthers(CoOpTeam team, string pid)
    {
        foreach (var other in team.People)
            if (other.Pid != pid) TellTeam(other.Pid);
    }

    /// <summary>
    /// The rewards that earlier seasons have left for the player. Deletes what is stored of seasons that have left none, but not of the latest ones:
    /// by a wrong clock they may only seem to be over.
    /// </summary>
    private Dictionary<string, GlobalEventResult>? LeftOfEarlierSeasons(string pid)
    {
        var left = new Dictionary<string, GlobalEventResult>();
        // With no event on, 0 takes the place of its number.
        var others = Members("pid = $pid AND season <> $season", ("$pid", pid), ("$season", Now?.Number ?? 0));
        // The oldest come first. With five other seasons, only indexes 0 and 1 are below 5 - 3 and
        // may be deleted; a season with rewards left stays whatever its index.
        foreach (var (i, member) in others.Index())
        {
            var (team, season) = (TeamOf(member), SeasonOf(member.Season));
            if (LeftFor(member, ReachedBy(team)) is { } rewards) left[season.KeyOf()] = new()
            {
                MergedRewards = rewards, hostId = team.Key, ClientMeta = LookOf(season),
            };
            else if (i < others.Count - KeptSeasons)
            {
                ops.Database.Execute("DELETE FROM coOpMembers WHERE pid = $pid AND season = $season", ("$pid", pid), ("$season", member.Season));
                // The player's own row has to be gone before this, or it would keep the team
                // alive. Teammates who still have theirs keep it.
                ops.Database.Execute("DELETE FROM coOpTeams WHERE id = $id AND NOT EXISTS (SELECT 1 FROM coOpMembers WHERE team = $id)", ("$id", team.Id));
            }
        }
        return left.Count > 0 ? left : null;
    }

    private GlobalTeamInfoPacket EventOf(CoOpMember member, Dictionary<string, FeatureVersionInfoPayload>? known)
    {
        var (team, season) = (TeamOf(member), SeasonOf(member.Season));
        // The member's percentage changes the rewards and with them the version, so two members of
        // a team may have different versions of one event.
        var config = Configure(season, member.Worth);
        var state = Records.ToNode(new GlobalEventData { CurrentEventState = StandOf(team).State ?? TournamentState.START, Season = season.Number });
        // Standing and times are laid flat into one node; where a key occurs twice, the later
        // value stays.
        foreach (var (key, value) in Records.ToNode(StandOf(team)).Entries.Concat(Records.ToNode(TimesOf(season)).Entries)) state[key] = value;
        // EC carries the configuration only if the client asked and its version for this season is
        // missing or different. With an equal version, or when told unasked, it stays empty.
        var packet = new GlobalTeamInfoPacket
        {
            TeamId = team.Key, TeamParticipantInfo = PeopleOf(team, member),
            Features = { [Name] = new() { [season.Id] = new()
            {
                EC = known == null || known.GetValueOrDefault(season.Id)?.VI == config.EventVersion!.MinorVersion ? JSONNode.None : Records.ToNode(config),
                PE = state,
            } } },
        };
        // Looked up once, because computer players gain points as time passes: the rewards and CRI
        // must speak of the same milestone.
        var reached = ReachedBy(team);
        if (LeftFor(member, reached) is { } rewards) packet.Results = new()
        {
            CoOp = new()
            {
                [season.KeyOf()] = new()
                {
                    MergedRewards = rewards, CRI = reached, hostId = team.Key, ClientMeta = LookOf(season),
                }
            }
        };
        return packet;
    }

    /// <summary>
    /// Invitations and suggestions are those of this one member, so the result can't be shared
    /// among teammates. ToDictionary throws on a repeated key, so the ids of people and computer
    /// players must differ.
    /// </summary>
    private TeamParticipantInfo PeopleOf(CoOpTeam team, CoOpMember member) => new()
    {
        Participants = team.People.Select(one => (one.Pid, Info: PlayerOf(one.Pid)))
            .Concat(ComputersOf(team).Select(computer => (computer.Player.Pid, computer.Player.Info))).ToDictionary(one => one.Item1, one => one.Item2),
        PendingInvitations = InvitationsFor(member).ToDictionary(pid => pid, PlayerOf),
        InviteSuggestions = Suggest(member.Pid, team).ToDictionary(pid => pid, PlayerOf),
    };

    /// <summary>
    /// An unknown player gets an empty entry, which keeps their id in the list.
    /// </summary>
    private TeamPlayer PlayerOf(string pid) => ops.Players.Find(pid) is { } player ? new() { Name = player.Name, Avatar = player.Avatar } : new();

    private GlobalEventProgressData StandOf(CoOpTeam team)
    {
        var progress = ProgressOf(team);
        var players = team.People.ToDictionary(one => one.Pid, one => new EventPlayerData { Progress = one.Points, BalanceCurrency = one.Currency });
        foreach (var (computer, points) in ComputersOf(team)) players[computer.Pid] = new() { Progress = points };
        // The total comes from ProgressOf, not from adding up the entries, since it includes help
        // from computer players who have left. Two people with 300 and 200 points and 120 of
        // stored help make 620.
        players[GlobalEventProgressData.All] = new() { Progress = progress, BalanceCurrency = team.People.Sum(one => one.Currency) };
        var season = SeasonOf(team.Season);
        // The order decides: a team that has reached the last milestone counts as completed even
        // during the cooldown. The cooldown is what remains when the season neither runs nor lies
        // ahead.
        return new()
        {
            Told = progress, playersData = players,
            State = progress >= PlanOf(team.Season).Last ? TournamentState.USER_COMPLETED
                : IsRunning(season) ? TournamentState.TOURNAMENT_STARTED
                : Time < season.From ? TournamentState.PUBLISHED
                : TournamentState.COOLDOWN,
        };
    }

    /// <summary>
    /// EndTime includes the cooldown, SeasonDuration doesn't. If a season lasts 72 hours with 12 of
    /// cooldown, the durations are 216000 and 43200 seconds, together the 259200 from start to end.
    /// </summary>
    private EventDuration TimesOf(LiveSeason season) => new()
    {
        PublishTime = season.From.AddHours(-Rules.AnnouncedHours).ToUnixTimeSeconds(), StartTime = season.From.ToUnixTimeSeconds(),
        EndTime = season.Until.ToUnixTimeSeconds(),
        SeasonDuration = (long)(EndOf(season) - season.From).TotalSeconds, CooldownDuration = (long)(Rules.CooldownHours * 3600),
        EventUniqueId = season.KeyOf(),
    };

    /// <summary>
    /// The var pattern matches whatever PlanOf returns and only gives it a name, so the first
    /// branch is taken.
    /// </summary>
    private EventClientMeta LookOf(LiveSeason season) => PlanOf(season.Number) is var plan ? new()
    {
        EventType = Name, EventName = plan.Name, ThemeAssetDetails = new() { name = plan.Bundle, type = ThemeBundles, version = plan.Version },
        BaseAssetDetails = new() { name = Rules.BaseBundle, type = BaseBundles, version = plan.Version },
    } : new();

    /// <summary>The event's configuration: any change, and each season, gives it another version.</summary>
    private GlobalEventConfig Configure(LiveSeason season, int worth = 100)
    {
        var plan = PlanOf(season.Number);
        var config = new GlobalEventConfig
        {
            EventId = season.Id, FeatureSubType = Name, ClientMeta = LookOf(season), AllRewards = JSONNode.Object(),
            FeatureMeta = new()
            {
                Milestones = [.. plan.Milestones.Index()
                    .Select(milestone => new MileStoneDef { Target = milestone.Item.Target, RewardId = milestone.Index + 1 })],
                Embedded = new() { mg = { [SpinWheelRoutes.Game] = [Describe(plan.Wheel).config_key] } },
            },
        };
        // Keys count from 1 and must match the RewardId above: the third milestone has index 2,
        // and both its id and its key are 3.
        foreach (var (i, milestone) in plan.Milestones.Index()) config.AllRewards[$"{i + 1}"] = milestone.Reward.Worth(worth).ToNode();
        // Comes last, because the version is computed from the whole written configuration; what
        // is set after this wouldn't change it.
        config.EventVersion = new()
        {
            MajorVersion = season.Number,
            MinorVersion = DocumentVersion.Number($"{season.Number} {Records.Write(config)}"),
        };
        return config;
    }

    /// <summary>The event's wheel, as clients keep it.</summary>
    public SpinWheelClientData WheelFor(string game) =>
        Now is { } now && game == WheelOf(now) ? new() { CG = Records.ToNode(Describe(PlanOf(now.Number).Wheel)) } : new();

    /// <summary>The wheel's configuration. Another wheel has another name: nobody turns one that they don't see.</summary>
    private static SpinWheelConfig Describe(CoOpWheel wheel)
    {
        // Slots keep the order of the wheel's fields, since Turn answers with the index of a
        // field.
        var config = new SpinWheelConfig
        {
            cost = new() { Base = wheel.Cost }, multipliers = wheel.Multipliers,
            slots = [.. wheel.Fields.Select(field => new SpinWheelSlot
            {
                client = new() { color = field.Colour },
                reward = new() { progression = new() { Event = new() { value = field.Points } } },
            })],
        };
        // The name is computed from the finished content, so each call for the same wheel arrives
        // at the same one. WheelOf, Configure and WheelFor rely on that, as each describes the
        // wheel anew.
        config.config_key = $"wheel{DocumentVersion.Number(config)}";
        return config;
    }
}
