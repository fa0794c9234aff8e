/*
 * Holds the tables by which Find, Named and Reward turn ids, numbers and content's spellings into
 * picture names. Position carries meaning in Looks and Rewards: Look takes a numeric id modulo the
 * length of its list, so dice 52 of 25 looks is index 2, "cheese". Trail, emoji, gift and avatar
 * count from 1 instead. Inserting or reordering therefore changes what existing numbers show, and
 * even appending moves the ids that wrap around. Keys are compared after Plain, so they must be
 * lower case with dashes, and Named also uses the keys of Looks to recognise names like
 * "pawn-cat".
 */
namespace Duzu.Art;

/// <summary>The names that <see cref="Pictures"/> knows. A new look is a line here and its pictures beside the others.</summary>
public static partial class Pictures
{
    /// <summary>
    /// The looks of everything that can be collected, in the order of their ids. A look that everybody has from the start comes first, as 0.
    /// </summary>
    public static IReadOnlyDictionary<string, string[]> Looks { get; } = new Dictionary<string, string[]>
    {
        ["dice"] =
        [
            "classic", "log", "cheese", "ladybird", "bread", "melon", "wool", "kitten", "ice", "parcel", "cake", "robot", "goldfish", "cactus", "frog", "hive",
            "lantern", "clockwork", "treasure", "geode", "jester", "cosmos", "royal", "volcano", "dragon",
        ],
        ["pawn"] =
        [
            "classic", "acorn", "mushroom", "cat", "duck", "snail", "ghost", "octopus", "robot", "snowman", "penguin", "teapot", "knight", "rocket", "lantern",
            "wizard", "dino", "royal", "ufo", "genie",
        ],
        ["board"] = ["classic", "stump", "picnic", "garden", "beach", "carpet", "floe", "map", "bigtop", "sky", "arcade"],
        ["frame"] =
        [
            "brass", "leaves", "candy", "cat", "doughnut", "honey", "blossom", "icicles", "cog", "festival", "reef", "night", "wheel", "flames",
            "octopus", "wings", "royal", "dragon",
        ],
        ["trail"] =
        [
            "stars", "leaves", "sparks", "crumbs", "paws", "hearts", "bubbles", "notes", "lightning", "rainbow",
        ],
        ["emoji"] =
        [
            "angry", "cry", "laugh", "wink", "sleepy", "dizzy", "wow", "thanks", "cool", "grin", "smile", "party", "love", "lantern-laugh",
            "lantern-love", "lantern-wow", "lantern-cry", "lantern-angry", "lantern-cool", "lantern-wink", "lantern-sleepy", "die-six", "die-one",
            "die-dizzy", "die-lucky", "die-robbed", "die-cool", "die-nervous", "die-thanks", "cat-purr", "cat-adore", "cat-please", "cat-smug",
            "cat-hiss", "cat-eek", "cat-nap", "cat-blep", "dragon-roar", "dragon-love", "dragon-hoard", "dragon-burp", "dragon-cry", "dragon-sleep",
            "dragon-party", "dragon-toast",
        ],
        ["gift"] = ["tea", "flower", "sweets", "cake", "balloon", "tomato", "slipper"],
        ["avatar"] =
        [
            "fox", "owl", "hare", "badger", "bear", "cat", "dog", "deer", "frog", "koala", "lion", "mouse", "parrot", "penguin",
            "elephant", "hedgehog", "panda", "wolf", "tiger", "raccoon",
        ],
    };

    /// <summary>The built-in reward pictures in the order of their numbers.</summary>
    public static IReadOnlyList<string> Rewards { get; } =
    [
        "milestone", "final-reward", "cash-medium", "coins-medium", "season-pass", "xp", "fragment-common", "fragment-epic", "fragment-rare",
        "chest-bronze", "chest-silver", "chest-gold", "die-corner", "frame-brass", "emoji", "emoji-pack", "coin", "cash", "collectible",
        "chest-diamond", "chest-emerald", "chest-ruby", "chest-legendary", "chest-opal", "chest-sapphire", "chest-plum", "chest-starter",
        "pawn-home", "board-classic",
    ];

    /// <summary>
    /// Find asks this table for a reward whose id isn't a number, and passes only ids missing here
    /// on to Named. Plain turns "free_powerup" into "free-powerup" but adds no dash of its own,
    /// which is why "emojipack" and "emoji-pack" both need an entry.
    /// </summary>
    private static readonly Dictionary<string, string> RewardKinds = new()
    {
        ["xp"] = "xp", ["cash"] = "cash-medium", ["coins"] = "coins-medium", ["chest"] = "chest", ["board"] = "board-classic",
        ["dice"] = "die-corner", ["frame"] = "frame-brass", ["emoji"] = "emoji", ["emojipack"] = "emoji-pack", ["emoji-pack"] = "emoji-pack",
        ["pawn"] = "pawn-home", ["trail"] = "trail-stars-icon", ["gems"] = "gems-medium", ["fragments"] = "fragment-common",
        ["voice-pack"] = "voice-room", ["free-powerup"] = "booster-power", ["albumcardpack"] = "card-pack",
        ["name-in-gold"] = "medal-1", ["name-in-diamond"] = "gem", ["chest-queue"] = "chest", ["fifth-chest-slot"] = "chest",
        ["goldpass-discount"] = "season-pass",
    };

    /// <summary>
    /// League numbers count from 1 in this order and are clamped to the ends: 3 gives "gold", 0
    /// gives "bronze" and 12 gives "hero". The LeagueBadge pattern spells out the same names for
    /// "badge-gold", so a new league has to be added there as well.
    /// </summary>
    private static readonly string[] Leagues = ["bronze", "silver", "gold", "master", "epic", "legend", "mythic", "hero"];

    /// <summary>
    /// Other names for leagues, tried when the id isn't a number; a name not listed stays as it is.
    /// "leagues_platinum_badge_big.png" is cut down to "platinum" by Named, becomes "master" here
    /// and ends as "league-master".
    /// </summary>
    private static readonly Dictionary<string, string> LeagueNames = new()
    {
        ["copper"] = "bronze", ["platinum"] = "master", ["ruby"] = "epic", ["diamond"] = "legend",
    };

    /// <summary>Names that content gives to pictures which are called otherwise here.</summary>
    private static readonly Dictionary<string, string> OtherNames = new()
    {
        ["tk-voice-chat-store-icon-01"] = "voice-room",
        ["tk-no-ads-icon"] = "no-ads",
        ["new-coin-stack-04"] = "coins-large",
        ["duzu-app-collectibles-rewards-cash-big-01"] = "cash-large",
        ["tk-gold-pass-info-win-01"] = "trophy",
        ["tk-gold-pass-info-six-04"] = "die-6",
        ["tk-gold-pass-info-powerup-05"] = "booster-power",
        ["tk-gold-pass-info-kill-02"] = "skull",
        ["tk-gold-pass-info-home-01"] = "house",
        ["share-co-op"] = "invite",
    };
}
