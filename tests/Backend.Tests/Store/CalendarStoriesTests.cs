namespace Duzu.Backend.Tests;

/// <summary>Compares the calendar with the rule that it should follow, in all situations at once.</summary>
public sealed class CalendarStoriesTests : CalendarTests
{
    private sealed record One(int Number, string Name, int File, double From, double Until, double Begins, int Place, double Seen, params int[] CutFor)
    {
        public override string ToString() => $"{Number}{Name}{File} {From}-{Until}";
    }

    /// <summary>
    /// The rule. An event that has begun, or was announced, stays as it was then, and ends when it was to end. The next one in the list follows, with
    /// its file as it is by then. When a keeper changes the beginning, the running event ends as soon as that moment has come, and the list begins
    /// anew; an announced event comes before that moment, or not at all. Whoever has paid for an event that was cut short has what they paid for in
    /// the next one.
    /// </summary>
    private sealed class Rule
    {
        private One? last_, announced_;
        private int[] lost_ = [];

        public (One? Runs, One Next) Look(Schedule plan, double now, Dictionary<string, int> files)
        {
            var begins = (plan.Begins - first_).TotalDays;
            One At(int number, int place, double from) =>
                new(number, plan.Order[place], files[plan.Order[place]], from, from + plan.Hours / 24, begins, place, now);
            One After(One one) => At(one.Number + 1, (Array.IndexOf(plan.Order, one.Name) is >= 0 and var place ? place + 1 : one.Place) % plan.Order.Length,
                plan.Hours < 24 * plan.EveryDays ? Math.Max(one.Until, one.From + plan.EveryDays) : one.Until);
            // What was over when players came first nobody has paid for.
            int[] CutFor(One one) =>
                last_ == null || last_.Seen < last_.Until && last_.Until <= (one.Begins > last_.From ? one.Begins : Math.Max(one.From, one.Seen))
                    ? lost_ : [.. lost_, last_.Number, .. last_.CutFor];
            void Come(One one) => (last_, announced_, lost_) = (one with { CutFor = CutFor(one) }, null, []);

            if (announced_?.From <= now) Come(announced_);
            var highest = Math.Max(announced_?.Number ?? 0, Math.Max(last_?.Number ?? 0, lost_.FirstOrDefault()));
            var isLost = announced_ != null && announced_.Begins != begins && begins <= announced_.From;
            if (isLost) (announced_, lost_) = (null, [announced_!.Number, .. lost_]);
            var next = announced_ ?? (last_?.Begins == begins ? After(last_ with { Number = highest }) : At(highest + 1, 0, begins));
            if (next.From <= now)
            {
                while (After(next) is var later && later.From <= now) next = later;
                Come(next);
                (next, isLost) = (After(next), false);
            }
            if (isLost || next.From - plan.AnnouncedHours / 24 <= now) announced_ = next;
            return (now < last_?.Until ? last_ : null, next with { CutFor = CutFor(next) });
        }
    }

    private sealed class TurnsOfFiles(Database database, string kind, Dictionary<string, int> files) : Turns(database, kind)
    {
        protected override Turn<string> Bind(Turn<string> turn, Func<string> other) =>
            turn.Version.Length > 0 ? turn : turn with { Version = $"{files[turn.Value]}" };
    }

    /// <summary>Whoever keeps the back end changes everything at any time, and starts it again after each look.</summary>
    [Fact]
    public void Whatever_a_keeper_writes_players_meet_what_the_rule_says() => database_.Change(() =>
    {
        for (var story = 0; story < 1000; story++)
        {
            var random = new Random(story);
            var (rule, now, files, told) = (new Rule(), 0d, new Dictionary<string, int>(), new List<string>());
            var (known, begins) = (new Dictionary<int, string>(), new List<double> { random.Next(-20, 5) });
            string[] names = ["a", "b", "c", "d", "e"];
            // Where lengths change nobody can tell a clock that is behind from one that was ahead.
            var isSteady = story % 2 == 0;
            foreach (var name in names) files[name] = 1;
            var plan = new Schedule(first_, 24 * random.Next(1, 8), 7, ["a", "b", "c"], 24 * random.Next(4));
            for (var look = 0; look < 15; look++)
            {
                now += random.Next(1, random.Next(2) == 0 ? 80 : 8) / 8d;
                switch (random.Next(8))
                {
                    case 0: begins.Add(now + random.Next(-60, 0) / 8d); break;
                    case 1: begins.Add(now + random.Next(30) / 8d); break;
                    // It's put back.
                    case 2: begins.Add(begins[random.Next(begins.Count)]); break;
                    case 3 when !isSteady:
                        var every = random.Next(2, 9);
                        plan = plan with { EveryDays = every, Hours = 24 * random.Next(1, every + 1) };
                        break;
                    case 4: plan = plan with { Order = [.. names.OrderBy(_ => random.Next()).Take(random.Next(1, 5))] }; break;
                    case 5: files[names[random.Next(5)]]++; break;
                }
                plan = plan with { Begins = first_.AddDays(begins[^1]) };
                told.Add($"day {now}: {string.Concat(plan.Order)} from day {begins[^1]} on, {plan.Hours} hours every {plan.EveryDays} days");

                var (turns, time) = (new TurnsOfFiles(database_, $"{story}", files), first_.AddDays(now));
                var (runs, next) = rule.Look(plan, now, files);
                string Say(Turn<string>? turn) => turn is { } one
                    ? $"{one.Number}{one.Value}{one.Version} {(one.From - first_).TotalDays}-{(one.Until - first_).TotalDays}" : "nothing";
                void Check(string what, object right, object said) => Assert.True($"{right}" == $"{said}",
                    $"Story {story}, {plan.AnnouncedHours} hours ahead:\n{string.Join('\n', told)}\n{what} is {right}, not {said}");

                var there = runs ?? next;
                Check("What is there", there, Say(turns.At(plan, time)));
                Check("What comes next", next, Say(runs == null && turns.Last(plan, time).From > time ? turns.Last(plan, time) : turns.Next(plan, time)));
                Check("What it has taken the place of", string.Join(' ', there.CutFor), string.Join(' ', turns.CutFor(there.Number)));
                foreach (var one in new[] { there, next }) Check($"Number {one.Number}", one, Say(turns.Find(plan, one.Number, time)));
                foreach (var (number, one) in known) Check($"Number {number}, which was there,", one, Say(turns.Find(plan, number, time)));
                if (runs != null || next.From - plan.AnnouncedHours / 24 <= now) known[there.Number] = $"{there}";

                // One start with a wrong clock is the end of a story: what runs goes on.
                if (runs == null || !isSteady || random.Next(5) > 0) continue;
                var wrong = time.AddDays(random.Next(-50, 50) * Math.Pow(10, random.Next(-1, 2)));
                _ = new TurnsOfFiles(database_, $"{story}", files).Next(plan, wrong);
                turns = new TurnsOfFiles(database_, $"{story}", files);
                told.Add($"day {(wrong - first_).TotalDays}, by a wrong clock");
                Check("What runs", runs, Say(turns.At(plan, time)));
                break;
            }
        }
    });
}
