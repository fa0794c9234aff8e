/*
 * Measures how long a whole game takes under each of four rules, next to a bare race for
 * comparison. Every call takes the next seed from one counter, so a mean covers many different
 * games instead of the same one. Columns adds GamesPerSecond to the table of results, which turns
 * the mean time into a rate.
 */
using System.Globalization;
using BenchmarkDotNet.Attributes;
using BenchmarkDotNet.Columns;
using BenchmarkDotNet.Configs;
using BenchmarkDotNet.Reports;
using BenchmarkDotNet.Running;
using Duzu.Tests;

/// <summary>
/// Whole games of four computer players, from the first roll to the last rank, on one core. The baseline races pawns
/// along an array with a die and nothing else, so the ratio is what our rules cost.
/// </summary>
[Config(typeof(Columns))]
[MemoryDiagnoser(displayGenColumns: false)]
public class RulesBenchmarks
{
    private int seed_;

    [Benchmark(Baseline = true)]
    public int PawnsOnAnArray()
    {
        var random = new Random(seed_++);
        // Each player owns four places in a row: player 2 has 8 to 11.
        var pawns = new int[16];
        for (int player = 0, finished = 0; ; player = (player + 1) % 4)
        {
            var value = random.Next(6) + 1;
            for (var pawn = player * 4; pawn < player * 4 + 4; pawn++)
            {
                // A pawn at 0 leaves only with a 6, and one on its way may not pass 57: from 55 a
                // 2 brings it home, while a 3 leaves it there and the next pawn is tried.
                if (pawns[pawn] == 0 ? value != 6 : pawns[pawn] + value > 57) continue;
                pawns[pawn] = pawns[pawn] == 0 ? 1 : pawns[pawn] + value;
                // A player with all four pawns on 57 has no move left, so nobody is counted as
                // finished twice. The third to finish settles the last rank, too.
                if (pawns[pawn] == 57 && pawns.AsSpan(player * 4, 4).IndexOfAnyExcept(57) < 0 && ++finished == 3) return player;
                break;
            }
        }
    }

    [Benchmark] public int Classic() => Play(RuleType.CLASSIC);
    [Benchmark] public int Bolt() => Play(RuleType.BOLT);
    [Benchmark] public int Rush() => Play(RuleType.RUSH);
    [Benchmark] public int Dash() => Play(RuleType.DASH_DEATH);

    /// <summary>
    /// The count is returned so that BenchmarkDotNet consumes a result of the game.
    /// </summary>
    private int Play(RuleType rule) => HeadlessGame.Play(rule, 4, seed_++).RankVector.Count;

    private sealed class Columns : ManualConfig
    {
        public Columns() => AddColumn(new GamesPerSecond());
    }

    private sealed class GamesPerSecond : IColumn
    {
        public string Id => nameof(GamesPerSecond);
        public string ColumnName => "Games/s";
        public bool AlwaysShow => true;
        public ColumnCategory Category => ColumnCategory.Custom;
        public int PriorityInCategory => 0;
        public bool IsNumeric => true;
        public UnitType UnitType => UnitType.Dimensionless;
        public string Legend => "Whole games a second on one core";
        public bool IsAvailable(Summary summary) => true;
        public bool IsDefault(Summary summary, BenchmarkCase benchmarkCase) => false;
        public string GetValue(Summary summary, BenchmarkCase benchmarkCase) => GetValue(summary, benchmarkCase, summary.Style);
        /// <summary>
        /// The mean is in nanoseconds: 2,000,000 for a game make 500 games a second. A case without
        /// results shows a dash.
        /// </summary>
        public string GetValue(Summary summary, BenchmarkCase benchmarkCase, SummaryStyle style) =>
            summary[benchmarkCase]?.ResultStatistics is { } result ? (1e9 / result.Mean).ToString("N0", CultureInfo.InvariantCulture) : "-";
    }
}
