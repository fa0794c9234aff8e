/*
 * Runs the voice rooms, from lobby entries and links to the popup and the audio. The controller
 * keeps Host, the room the player is in or is asking for: entering sets it first, asks the server
 * for a channel key, and starts the conversation only if Host is still the same when the answer
 * comes. The popup polls on a beat, listing rooms while there is no conversation and trying to
 * come back while one is cut off, and each frame it draws the state of OnGameAVManager. Closing it
 * leaves the room. The feature at the end registers the link route, the pack document, the lobby
 * entries and the invitations.
 */
namespace Duzu;

/// <summary>The rooms where friends talk without playing.</summary>
public sealed partial class VoiceRoomController : AbstractController<VoiceRoomController>
{
    /// <summary>The parts of links to rooms: a key, "-v-", a value.</summary>
    public const string VC_LINK_KEY = "vc_url", VC_SEPERATOR = "-v-", VC_ROOM = "roomId", VC_REC_ROOM_KEY = "vr_goto_rec_room";

    private const int Down = 3;

    /// <summary>Tells the checkout what rooms sell, with the price.</summary>
    internal static void SetPaymentConfig(JSONNode config) => PaymentController.Instance.AddNewProduct(new()
    {
        packs = [.. config["packs"].Select(pack => new TW.ConfigItem
        {
            pkg_id = pack["pkg_id"].Text, price = [.. pack["price"].Select(price => price.Double)], image = "Art/voice-room",
            description_text = LanguageManager.Instance.GetText("VOICE_ROOMS"),
        })],
    });

    /// <summary>The id of the player in whose voice room this player is; empty outside the rooms.</summary>
    public string Host { get; private set; } = "";
    /// <summary>
    /// Counts the Enter calls that still wait for an answer. It is a count and not a flag because a
    /// second call can start before the first is answered. ComeBack does nothing while it is above
    /// zero, so the two don't ask at the same time.
    /// </summary>
    private int entering_;
    /// <summary>
    /// This and the guest level start with the defaults of a new VoiceRoomLogin and hold until Take
    /// puts the received values in their place.
    /// </summary>
    private long notificationCooldownTimer = new VoiceRoomLogin().vcrNotifCoolDownTime;
    private int guestUserLevelThreshold = new VoiceRoomLogin().vcrGuestLevel;
    private bool showsFakeProfiles_;

    internal void Take(VoiceRoomLogin told) =>
        (notificationCooldownTimer, guestUserLevelThreshold, showsFakeProfiles_) = (told.vcrNotifCoolDownTime, told.vcrGuestLevel, told.vcrFakeProfiles);

    private static int Variant => ExperimentController.Variant(ExperimentNames.VOICE_ROOM);
    /// <summary>
    /// Variant 3, which means closed for a while, is above 1 and so counts as present. The lobby
    /// entry therefore stays visible then, and whoever needs open rooms has to check
    /// IsVoiceRoomDown as well.
    /// </summary>
    public static bool IsVoiceRoomPresent() => Variant > 1 && ExperimentController.Variant(ExperimentNames.REWARD_HUB) > 1;
    /// <summary>
    /// Shares the REWARD_HUB condition with IsVoiceRoomPresent and turns the other one round, so at
    /// most one of the two is true. The two lobby entries rely on that, as both keep place 5.
    /// </summary>
    internal static bool IsVoiceRoomComing() => Variant <= 1 && ExperimentController.Variant(ExperimentNames.REWARD_HUB) > 1;
    private static bool IsVoiceRoomPresentForGuest() => ExperimentController.Variant(ExperimentNames.VOICE_ROOM_GUEST) > 1;
    /// <summary>Whether the rooms are closed for a while, and say so.</summary>
    internal static bool IsVoiceRoomDown() => Variant == Down;

    /// <summary>Whether the player can't enter the voice rooms now. If so, they are told why.</summary>
    public bool IsVoiceRoomInAccessible()
    {
        if (!LoginController.Instance.IsLoggedIn || UserController.GetCurrentUser() is not { } user) return true;
        if (Utils.CheckAndShowOfflinePopup()) return true;
        // A guest without a linked account passes only if rooms are on for guests and the level
        // reaches the threshold. With a threshold of 10, level 9 is asked to link an account,
        // while level 10 goes on to the check whether the rooms are open.
        if (user.Snid == SNUID.GUEST && !LoginAccountController.Instance.HasAnyLinkedProviders()
            && !(IsVoiceRoomPresentForGuest() && user.Level >= guestUserLevelThreshold))
            ShowVoiceRoomInAccessible();
        else if (!IsVoiceRoomPresent() || IsVoiceRoomDown()) SayClosed();
        else return false;
        return true;
    }

    internal static void SayClosed() =>
        ActionShowGenericPopup.Create("ERROR_POPUP_TITLE", "VOICE_ROOM_ERROR_MSG", null, primaryButtonText: "PRIVACY_OKAY", showClose: true).RunAction();

    /// <summary>Asks a guest to link an account first.</summary>
    private void ShowVoiceRoomInAccessible() =>
        ActionShowGenericPopup.Create("VOICE_ROOMS", IsVoiceRoomPresentForGuest() ? "VOICE_ROOM_GUEST_FB_CONNECT" : "VOICE_ROOM_FB_CONNECT",
            LoginAccountController.OpenLinkProgressPopup, primaryButtonText: "VOICE_ROOM_CONNECT",
            showClose: true, bodyArgs: new() { ["NUM"] = $"{guestUserLevelThreshold}" }).RunAction();

    /// <summary>Shows the voice rooms. False when the player can't enter them now.</summary>
    public bool TryOpenVoiceRooms()
    {
        if (IsVoiceRoomInAccessible()) return false;
        ActionShowPopup.Create(POPUPS.VOICE_ROOM_POPUP).RunAction();
        return true;
    }

    /// <summary>Tells that a friend has opened their room.</summary>
    public static void Invite(VoiceRoomNews news) => SliderNotificationController.Instance.Enqueue(new FriendNotificationInfo
    {
        popupName = "voice_room", pid = news.pid, Token = "VOICE_ROOM_CALL", AcceptToken = "VOICE_ROOM_ENTER",
        primaryCallback = () => Instance.OpenRoom(news.pid), CanStillShow = () => SceneController.Instance.IsInLobby(),
    });

    /// <summary>Shows the rooms, and goes into one of them.</summary>
    public void OpenRoom(string host)
    {
        // The popup comes first because the conversation is bound to it: closing it calls Leave.
        // The entering isn't awaited, so the popup is usable while the server answers.
        if (TryOpenVoiceRooms()) Log.Watch(Enter(host));
    }

    /// <summary>Opens the room where most friends are, or the player's own.</summary>
    public void OpenRecommendedRoom()
    {
        if (TryOpenVoiceRooms()) Log.Watch(EnterBest());
    }

    private async Task EnterBest()
    {
        // Host serves as a marker while the list is fetched: Leave empties it, so another value
        // afterwards means that the player has gone. The earlier room is put back before Enter
        // runs, because Enter remembers it as the one to fall back on.
        var before = Host;
        Host = DuzuCache.Pid;
        var answer = await Server.Call<VoiceRooms>("/voice/rooms");
        // Whoever has closed the rooms meanwhile stays outside.
        if (Host != DuzuCache.Pid) return;
        Host = before;
        // The first of the rooms with the most people wins. An empty list makes MaxBy return null,
        // and the player's own room is entered instead.
        if (answer.Success) await Enter(answer.Payload!.rooms.MaxBy(room => room.pids.Count)?.host ?? DuzuCache.Pid);
        else Claim.Explain(answer);
    }

    /// <summary>Opens the room of a link: "roomId-v-1234" is somebody's, "vr_goto_rec_room-v-" the best one; every other link shows them all.</summary>
    public void OpenDeepLink(string url)
    {
        // Splitting "roomId-v-1234" gives two parts and opens room 1234. "roomId-v-" gives an
        // empty second part, which the length check turns down, and a further "-v-" gives three
        // parts; both end in the default and show the list.
        switch (url.Split(VC_SEPERATOR))
        {
            case [VC_ROOM, { Length: > 0 } host]: OpenRoom(host); break;
            case [VC_REC_ROOM_KEY, _]: OpenRecommendedRoom(); break;
            default: TryOpenVoiceRooms(); break;
        }
    }

    /// <summary>A link that leads friends into the player's own room.</summary>
    public static string LinkToMine =>
        SecureLinkController.GenerateSecureUrl(SecureLinkController.OfTheGame,
            new Dictionary<string, string> { [VC_LINK_KEY] = VC_ROOM + VC_SEPERATOR + DuzuCache.Pid });

    /// <summary>
    /// Host is set before asking, since Ask starts the audio only while Host equals the room asked
    /// for. If the server refuses, the player goes back to the earlier room: from A to a refused B,
    /// Host is A again. If Host has changed during the wait, a later step has decided, and neither
    /// the fallback nor the message applies.
    /// </summary>
    public async Task Enter(string host)
    {
        var before = Host;
        Host = host;
        entering_++;
        var answer = await Ask(host);
        entering_--;
        if (answer.Success || Host != host) return;
        // The player is still where they were.
        Host = before;
        Claim.Explain(answer);
    }

    /// <summary>Comes back after the line was cut. Meanwhile the room may have become another one, or have closed.</summary>
    public async Task ComeBack()
    {
        // The room that is asked for says itself whether it's open.
        if (entering_ > 0) return;
        var host = Host;
        var answer = await Ask(host);
        // Only the answer that the room is closed ends the stay. After any other failure Host is
        // kept, and the popup's next beat tries again while the connection is still missing.
        if (answer.ErrorMessage != EnterVoiceRoom.Closed || Host != host) return;
        Leave();
        Claim.Explain(answer);
    }

    /// <summary>
    /// Starts the audio itself on success, so Enter and ComeBack are left with the failures only.
    /// </summary>
    private async Task<ResponsePayload<VoiceKey>> Ask(string host)
    {
        var answer = await Server.Call<VoiceKey>("/voice/rooms/enter", new EnterVoiceRoom { host = host });
        // Whoever has left before the answer stays outside.
        if (answer.Success && Host == host) OnGameAVManager.Instance.StartAVConversation(new() { ["channelKey"] = answer.Payload!.channelKey }, host);
        return answer;
    }

    /// <summary>
    /// Emptying Host also disarms requests still under way: when their answers come, they find
    /// another Host than the one they asked for and don't start the audio.
    /// </summary>
    public void Leave()
    {
        Host = "";
        OnGameAVManager.Instance.StopVoiceChat();
    }
}

/// <summary>Lists the rooms where friends talk, then the people in the room that the player has entered. Whoever closes the popup leaves the room.</summary>
public sealed class VoiceRoomPopup : PopupBase, IPopupEnable, IPopupDisable
{
    private const float Beat = 2;

    [Bound] private SceneObject Note = null!, Outside = null!, Inside = null!, Nobody = null!, Looking = null!;
    [Bound] private SceneObject Alone = null!, Deserted = null!, Connecting = null!, Rooms = null!, People = null!, OpenMine = null!, Choice = null!;
    [Bound] private Label NobodyText = null!;
    [Bound] private VoiceRoomCard Room = null!;
    [Bound] private VoicePerson Person = null!;
    [Bound] private Button MicrophoneButton = null!;
    private readonly List<VoicePerson> people_ = [];
    /// <summary>
    /// Null until the first frame of a conversation, so the first comparison differs for an open
    /// and a closed microphone alike and the button gets its text and look.
    /// </summary>
    private bool? wasOpen_;

    private static OnGameAVManager Voices => OnGameAVManager.Instance;

    public void OnPopupEnable()
    {
        TW.StatsController.CountV2("popup", 1, "voice_room", "open");
        VoiceRoomController.ScheduleVCRLapsersNotification();
        // Clears the cards, but also hides Looking and shows Nobody. The next two lines turn that
        // round, so that the popup doesn't claim there are no rooms before the first answer.
        ShowRooms([]);
        Nobody.SetActive(false);
        Looking.SetActive(true);
        this.KeepAsking(Refresh, 0, Beat);
    }

    public void OnPopupDisable()
    {
        CancelAll();
        VoiceRoomController.Instance.Leave();
    }

    /// <summary>
    /// Without a conversation the list is fetched, in one that isn't connected the room is asked
    /// for again, and in a connected one the server is left alone.
    /// </summary>
    private Task Refresh() => !Voices.IsTalking ? Ask() : !Voices.IsConnected ? VoiceRoomController.Instance.ComeBack() : Task.CompletedTask;

    private async Task Ask()
    {
        var answer = await Server.Call<VoiceRooms>("/voice/rooms");
        // The popup may have closed while the answer was on its way.
        if (!IsRunning) return;
        if (answer.Success) ShowRooms(answer.Payload!.rooms);
        // Such a server has none, or has them elsewhere.
        else if (answer.ErrorCode == NetworkController.RETURN_CODE_BAD_URL)
        {
            Hide();
            VoiceRoomController.SayClosed();
        }
        else ShowRooms([], answer.Reason);
    }

    /// <param name="nobody">The text that says why there are none.</param>
    private void ShowRooms(List<VoiceRoom> rooms, string nobody = "VOICE_ROOM_NOBODY")
    {
        Looking.SetActive(false);
        NobodyText.UpdateTokenAndRefresh(nobody);
        Nobody.SetActive(rooms.Count == 0);
        // The card Room is the template for the copies below and has to survive the clearing.
        // ToArray fixes the selection before children are destroyed.
        foreach (var old in Rooms.Children.Where(child => child != Room.Object).ToArray()) old.Destroy();
        foreach (var room in rooms) Views.Copy(Room, Rooms).Show(room);
    }

    protected override void OnFrame()
    {
        foreach (var part in new[] { Note, Outside, OpenMine }) part.SetActive(!Voices.IsTalking);
        foreach (var part in new[] { Inside, Choice }) part.SetActive(Voices.IsTalking);
        if (!Voices.IsTalking) return;
        // The player is put in front of the others, so a length of 1 means that nobody else is
        // here.
        var pids = Voices.People.Prepend(DuzuCache.Pid).ToArray();
        Connecting.SetActive(!Voices.IsConnected);
        // Being alone counts only once connected; until then neither Alone nor Deserted shows,
        // just Connecting. Afterwards the player's own empty room shows Alone, and somebody else's
        // shows Deserted.
        var (isAlone, isMine) = (Voices.IsConnected && pids.Length == 1, VoiceRoomController.Instance.Host == DuzuCache.Pid);
        Alone.SetActive(isAlone && isMine);
        Deserted.SetActive(isAlone && !isMine);
        // This runs each frame, so the cards are rebuilt only when the ids or their order differ.
        // If one person joins two, all three cards are made anew, which keeps them in the order of
        // pids.
        if (!people_.Select(person => person.Pid).SequenceEqual(pids))
        {
            foreach (var old in people_) old.Object.Destroy();
            people_.Clear();
            foreach (var pid in pids)
            {
                var person = Views.Copy(Person, People);
                person.Show(pid);
                people_.Add(person);
            }
        }
        // What follows runs only when the microphone has changed; anything needed each frame
        // belongs above this line.
        if (wasOpen_ == Voices.IsMicrophoneOpen) return;
        wasOpen_ = Voices.IsMicrophoneOpen;
        MicrophoneButton.Label!.UpdateTokenAndRefresh(wasOpen_ == true ? "VOICE_MICROPHONE_ON" : "VOICE_MICROPHONE_OFF");
        MicrophoneButton.GetComponent<Looks>()!.Set("on", wasOpen_ == true);
    }

    private void OnOpenMine(Button button) => Log.Watch(Utils.SpinUntil(button.Object, VoiceRoomController.Instance.Enter(DuzuCache.Pid)));
    private void OnMicrophone() => Voices.OnMicrophonePressed();

    private void OnShare()
    {
        Application.Clipboard = VoiceRoomController.LinkToMine;
        Toast.Show("INVITATION_COPIED");
    }

    private void OnLeave()
    {
        VoiceRoomController.Instance.Leave();
        // Fetches the list at once instead of leaving it until the next beat.
        Log.Watch(Refresh());
    }
}

public sealed class VoiceRoomCard : Component
{
    [Bound] private Portrait Host = null!;
    [Bound] private Label Name = null!, Count = null!;
    private string host_ = "";

    /// <summary>
    /// The id is stored first, because both ShowHost and OnEnter read it. The count is there at
    /// once, while name and portrait follow when the profile has been found.
    /// </summary>
    public void Show(VoiceRoom room)
    {
        host_ = room.host;
        Count.Text = $"{room.pids.Count}";
        Log.Watch(ShowHost());
    }

    private async Task ShowHost()
    {
        // Each new list destroys the old cards, so this one may be gone by the time the profile
        // arrives.
        if (await ProfileServiceController.Instance.Find(host_, 5) is not { } host || !this.Exists()) return;
        Host.Show(host.pid, host.avatar);
        Name.UpdateTextAndRefresh(host.name);
    }

    private void OnEnter(Button button) => Log.Watch(Utils.SpinUntil(button.Object, VoiceRoomController.Instance.Enter(host_)));
}

/// <summary>A person in the room, and how loud they speak.</summary>
public sealed class VoicePerson : Component
{
    private const float Grows = .16f;

    [Bound] private Portrait Face = null!;
    [Bound] private Label Name = null!;
    [Bound] private Frame Ring = null!;
    [Bound] private Picture Microphone = null!;
    [Bound] private Looks Sign = null!;

    public string Pid { get; private set; } = "";
    private bool IsMe => Pid == DuzuCache.Pid;

    public void Show(string pid)
    {
        Pid = pid;
        Log.Watch(ShowFace());
    }

    private async Task ShowFace()
    {
        // The card may have been replaced during the search, as each change among the people
        // rebuilds them all.
        if (await ProfileServiceController.Instance.Find(Pid, 5) is not { } person || !this.Exists()) return;
        Face.Show(person.pid, person.avatar);
        if (IsMe) Name.UpdateTokenAndRefresh("YOU_TOKEN");
        else Name.UpdateTextAndRefresh(person.name);
    }

    protected override void OnFrame()
    {
        var voices = OnGameAVManager.Instance;
        var level = voices.LevelOf(Pid);
        Ring.Object.SetActive(level > 0);
        // The ring grows with the voice: level .5 gives a scale of 1.08, level 1 gives 1.16. At 0
        // it is hidden.
        Ring.Scale = new(1 + Grows * level);
        var isOpen = IsMe ? voices.IsMicrophoneOpen : voices.CanBeHeard(Pid);
        Sign.Set("open", isOpen);
        // A closed microphone has two pictures: the crossed speaker for somebody whom this player
        // has muted, the crossed microphone for the rest. The player's own card never shows the
        // speaker, just as pressing it mutes nobody.
        Microphone.Art = isOpen ? "Art/mic" : !IsMe && voices.IsMuted(Pid) ? "Art/speaker-off" : "Art/mic-off";
    }

    private void OnPressed()
    {
        if (!IsMe) OnGameAVManager.Instance.MutePlayer(!OnGameAVManager.Instance.IsMuted(Pid), Pid);
    }
}

public static partial class POPUPS
{
    public static readonly int VOICE_ROOM_POPUP = Add("Popups/Lobby/VoiceRoomPopup");
}

public sealed class VoiceRoomsFeature : Feature
{
    public override IEnumerable<object> Rows =>
    [
        new LinkRoute(VoiceRoomController.VC_LINK_KEY, (link, _) => VoiceRoomController.Instance.OpenDeepLink(link)) { NeedsLobby = true, Order = 6 },
        new ServerDocument("VCRPacksConfig", "VCRPacksConfigVersion", "tw:t:VCRPacksConfigVersion")
        {
            Document = "VCRPacksConfig", Version = "VCRPacksConfigVersion", Take = VoiceRoomController.SetPaymentConfig,
        },
        voiceRoomsEntry_, comingSoonEntry_, new Hears<VoiceRoomNews>(VoiceRoomController.Invite),
    ];

    /// <summary>Day and month, as devices have stored it.</summary>
    private static string Today => $"{Clock.UtcNow.ToLocalTime().Day}{Clock.UtcNow.ToLocalTime().Month}";

    private static readonly LobbyEntry voiceRoomsEntry_ = new()
    {
        Name = "voice_room", Place = LobbyPlace.Footer, KeptPlace = 5, FeatureSprite = "Art/voice-room", TitleText = "VOICE_ROOMS", Colour = "teal",
        IsThere = VoiceRoomController.IsVoiceRoomPresent, CanShowRedDot = () => DuzuCache.VoiceTokkaraRedDotTime.Length == 0,
        OnCardClick = OpenWebview,
    };

    /// <summary>The lobby's entry while the rooms are announced, and not open yet.</summary>
    private static readonly LobbyEntry comingSoonEntry_ = new()
    {
        Name = "coming_soon", Place = LobbyPlace.Footer, KeptPlace = 5, FeatureSprite = "Art/voice-room", TitleText = "COMING_SOON_TEXT_TOKEN",
        IsThere = VoiceRoomController.IsVoiceRoomComing, WorksOffline = true, OnCardClick = OnCommingSoonClicked,
    };

    private static void OnCommingSoonClicked()
    {
        TW.StatsController.CountV2("button", 1, "footer_5", "lobby", "coming_soon");
        ActionShowGenericPopup.Create("GO_SOCIAL", "COMMING_SOON_VC_TXT", primaryButtonText: "PRIVACY_OKAY").RunAction();
    }

    private static void OpenWebview()
    {
        // Ends the red dot, which shows only while this value is empty, whatever day is stored. It
        // is set before the rooms are tried, so the dot also goes for a player who is turned away.
        DuzuCache.VoiceTokkaraRedDotTime = Today;
        TW.StatsController.CountV2("button", 1, "footer_5", "lobby", "voice_tokkara");
        VoiceRoomController.Instance.TryOpenVoiceRooms();
    }
}
