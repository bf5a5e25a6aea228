namespace Vantry.Game;

/// <summary>
/// Power on its way to something that needs it: how much there is, what it leaves there, and the balls that go on from there.
/// </summary>
internal sealed record PowerBall<T>(T Target, int TotalPower, int Power, Vector2 StartPos, Vector2 EndPos)
{
    public List<PowerBall<T>> Next { get; private set; } = [];

    public IEnumerable<PowerBall<T>> All => Next.SelectMany(static ball => ball.All).Prepend(this);

    /// <summary>All balls that come of these: those that start now, then those that start where they land, and so on.</summary>
    public static IEnumerable<PowerBall<T>> InTurn(List<PowerBall<T>> balls)
    {
        for (var level = balls; level.Count > 0; level = [.. level.SelectMany(static ball => ball.Next)])
        {
            foreach (var ball in level)
            {
                yield return ball;
            }
        }
    }

    /// <summary>
    /// Shares power out, the nearest first. Each ball splits where it lands, until nothing is left of it or nobody needs it.
    /// </summary>
    /// <param name="needy">Who still needs some; whoever has enough leaves the list.</param>
    /// <param name="from">Where the power is.</param>
    /// <param name="power">How much of it.</param>
    /// <param name="needs">What the power is for.</param>
    public static List<PowerBall<T>> Split(List<T> needy, Vector2 from, int power, PowerNeeds<T> needs)
    {
        List<PowerBall<T>> balls = [];
        needy.Sort((a, b) => Distance(a).CompareTo(Distance(b)));
        int count = Math.Min(needy.Count, 3);
        for (int i = 0; i < count && needy.Count > 0; i++)
        {
            int share = power / count + (i < power % count ? 1 : 0);
            if (share < 1)
            {
                break;
            }
            T[] nearest = [.. needy.Take(3)];
            float reach = Distance(nearest[^1]) + 1;
            // What is near, and what needs little more, is more likely.
            var target = RandomUtility.RandomElementWeighted<T>([.. nearest.Select(each =>
                KeyValuePair.Create(each, (reach - Distance(each)) / needs.NeedOf(each)))])!;
            int paid = Math.Min(share, needs.NeedOf(target));
            needs.Promise(target, paid);
            if (needs.NeedOf(target) < 1)
            {
                needy.Remove(target);
            }
            balls.Add(new PowerBall<T>(target, share, paid, from, needs.EndOf(target)));
        }
        foreach (var ball in balls.Where(static ball => ball.TotalPower > ball.Power))
        {
            ball.Next = Split(needy, ball.EndPos, ball.TotalPower - ball.Power, needs);
        }
        return balls;

        float Distance(T target) => Vector2.Distance(needs.PlaceOf(target), from);
    }
}

/// <summary>Who can take a kind of power, and how.</summary>
internal abstract class PowerNeeds<T>
{
    public abstract Vector2 PlaceOf(T target);

    /// <summary>What it needs beyond all that is on its way.</summary>
    public abstract int NeedOf(T target);
    public abstract void Promise(T target, int power);

    /// <summary>Where a ball comes down.</summary>
    public virtual Vector2 EndOf(T target) => PlaceOf(target);
}
