using System.Collections;
using CommonMap;
using Google.Protobuf;
using Vantry.Config;
using Vantry.Game;
using Vantry.Protocol;
using Vantry.Server;
using Vantry.Workbench;

namespace Vantry.Tests.Game;

/// <summary>Keeps the promises of all features, see <see cref="Promises"/>, in one game.</summary>
public sealed class PromisesTest : PlayTest
{
    private static readonly Promises[] s_All = [.. typeof(Promises).Assembly.GetTypes().Where(static type => type.IsSubclassOf(typeof(Promises)))
        .OrderBy(static type => type.Name, StringComparer.Ordinal).Select(static type => (Promises)Activator.CreateInstance(type)!)];

    private const int c_Taps = 4, c_Looks = 20;
    private const float c_Patience = 15, c_MorePatience = 60;

    private readonly List<string> m_Faults = [];

    [Fact]
    public void Forms_follow_refusals_pass_and_a_new_login_changes_nothing()
    {
        EnterAfter(static player =>
        {
            Furnished.Street(player, 2);
            // Letters wait for room.
            Array.ForEach([1, 2, 3], area => Land.Open(player, area));
            player.Data.Tiles.ToList().ForEach(tile => player.Island.Heal(tile.X!.Value, tile.Y!.Value, int.MaxValue));
            s_All.SelectMany(static each => each.Beginnings).ToList().ForEach(prepare => prepare(player));
            // Whatever elves pick by themselves would be counted between two looks.
            player.Data.Setting.IsAutoHarvest = 0;
            // So would what squirrels and others bring by themselves.
            foreach (int brought in Vantry.Server.World.Tables.DTItemDef.DataList.Where(static row => row.NearbyCreate != 0).Select(static row => row.NearbyCreate).Distinct())
            {
                Vantry.Server.Handbook.Meet(player, brought);
            }
        });
        using var proxy = ConnectThroughProxy();
        var atFirst = Belongings();
        foreach (bool isOnCloudrow in new[] { false, true })
        {
            if (isOnCloudrow)
            {
                Hand.GoTo(MapMgr.HomeMapId);
            }
            Clear();
            foreach (var row in s_All.SelectMany(static each => each.Followers).Where(each => each.IsOnCloudrow == isOnCloudrow && each.During == null))
            {
                Try(row.Form, () => CheckFollower(row));
            }
            foreach (var row in s_All.SelectMany(static each => each.Retried).Where(each => each.IsOnCloudrow == isOnCloudrow && each.During == null))
            {
                Try(row.Form, () => CheckRetry(row, proxy));
            }
        }
        Hand.GoTo(MapMgr.MergeMapId);
        s_All.SelectMany(static each => each.Events).ToList().ForEach(Happen);
        s_All.SelectMany(static each => each.Deeds).ToList().ForEach(static act => act());
        Clear();
        // What was paid is still on its way to the map.
        Hand.Wait(3);
        WaitForAnswers();
        var forms = Forms();
        var before = Belongings();
        m_Faults.AddRange(before.Keys.Where(name => before[name].SequenceEqual(atFirst[name])).Select(static name => $"Nothing has changed {name}, so that nobody knows whether it is kept"));
        Enter();
        var formsNow = Forms();
        m_Faults.AddRange(formsNow.Keys.Union(forms.Keys).Where(form => forms.GetValueOrDefault(form) != formsNow.GetValueOrDefault(form))
            .Select(form => $"{form} showed before a new login {forms.GetValueOrDefault(form)}\nand after it {formsNow.GetValueOrDefault(form)}"));
        foreach (var (name, after) in Belongings())
        {
            m_Faults.AddRange(before[name].Except(after).Select(lost => $"A new login changes {name}: {lost} is gone"));
            m_Faults.AddRange(after.Except(before[name]).Select(added => $"A new login changes {name}: {added} is there"));
        }
        m_Faults.AddRange(Errors);
        Assert.True(m_Faults.Count == 0, string.Join('\n', m_Faults));
    }

    [Fact]
    public void Whatever_comes_and_goes_keeps_its_promises_too()
    {
        EnterAfter(static player =>
        {
            player.Data.Level = 30;
            // Things count once they lie on the land.
            player.Island.Items.Take(20).ToList().ForEach(player.Island.Remove);
            s_All.SelectMany(static each => each.Beginnings).ToList().ForEach(prepare => prepare(player));
            // As above.
            player.Data.Setting.IsAutoHarvest = 0;
        });
        using var proxy = ConnectThroughProxy();
        var left = s_All.SelectMany(static each => each.Followers.Select(static row => row.During).Concat(each.Retried.Select(static row => row.During)))
            .OfType<Promises.Occasion>().Distinct().ToList();
        while (left.MinBy(static each => Calendar.Of(each.Kind)!.Start) is { } next)
        {
            left.Remove(next);
            if (Calendar.Of(next.Kind) is { IsOn: false, Start: var start })
            {
                WallClock.Skip(TimeSpan.FromSeconds(start + 60 - Vantry.Server.World.Now));
            }
            Hand.WaitFor($"{next.Kind}", () => ActivityMgr.Instance.GetActivity(next.Kind) != null);
            Happen(next.Prepare);
            ActivityMgr.Instance.GetActivity(next.Kind)!.Refresh();
            Clear();
            foreach (var row in s_All.SelectMany(static each => each.Followers).Where(each => each.During == next))
            {
                Try(row.Form, () => CheckFollower(row));
            }
            foreach (var row in s_All.SelectMany(static each => each.Retried).Where(each => each.During == next))
            {
                Try(row.Form, () => CheckRetry(row, proxy));
            }
        }
        m_Faults.AddRange(Errors);
        Assert.True(m_Faults.Count == 0, string.Join('\n', m_Faults));
    }

    // One that is broken doesn't keep the others from being looked at.
    private void Try(UIFormId form, Action check)
    {
        try
        {
            Hand.Patience = c_Patience;
            check();
        }
        catch (TimeoutException error)
        {
            m_Faults.Add($"{form}: {error.Message}");
            Clear();
        }
        finally
        {
            Hand.Patience = c_MorePatience;
        }
    }

    // Elves go on working, and may change something just between two looks, but hardly twice.
    private void CheckFollower(Promises.Follower row)
    {
        if (FaultOf(row) != null && FaultOf(row) is { } fault)
        {
            m_Faults.Add($"{row.Form} {fault}");
        }
    }

    private string? FaultOf(Promises.Follower row)
    {
        string before = Open(row.Form, row.With, row.Tab);
        Happen(row.Change);
        string after = Words(row.Form);
        Clear();
        string now = Open(row.Form, row.With, row.Tab);
        Clear();
        return now == before ? $"shows nothing of what has changed: {now}" : Difference(after, now);
    }

    private static string? Difference(string after, string now)
    {
        string[] old = after.Split(Seen.Gap), shown = now.Split(Seen.Gap);
        return now == after ? null : $"still shows \"{string.Join(Seen.Gap, old.Except(shown))}\" and opened again \"{string.Join(Seen.Gap, shown.Except(old))}\": {now}";
    }

    private void CheckRetry(Promises.Retry row, Proxy proxy)
    {
        object? before = row.Outcome();
        Open(row.Form, row.With, row.Tab);
        proxy.GarblesNextRequest = true;
        Hand.Tap(row.Button);
        Hand.WaitFor($"what {row.Button} asks", () => !proxy.GarblesNextRequest && !Request.AreAsked);
        Hand.Wait(0.2f);
        if (!Equals(before, row.Outcome()))
        {
            // Something else was asked just before, and refused instead.
            Clear();
            return;
        }
        GameEntry.UI.CloseUIForm(UIGroupId.Dialog);
        // Some want a moment between two taps.
        for (int i = 0; i < c_Taps * c_Looks && Equals(before, row.Outcome()); i++)
        {
            if (i % c_Looks == 0)
            {
                Hand.Tap(row.Button);
                Hand.WaitFor($"the answer to {row.Button}", static () => !Request.AreAsked);
            }
            Hand.Wait(0.1f);
        }
        if (Equals(before, row.Outcome()))
        {
            m_Faults.Add($"{row.Form} {row.During?.Kind}: after a refusal {row.Button} does nothing any more");
        }
        else if (!row.IsNextShown)
        {
            CheckOwnDeed(row);
        }
        Clear();
    }

    // Whatever can be opened around the island.
    private Dictionary<UIFormId, string> Forms()
    {
        Dictionary<UIFormId, string> forms = [];
        var entrances = GameEntry.ConfigTable.Tables.DTEntranceList.DataList.Where(static row => row.GetMainMapUILocation != null && EntranceMgr.Instance.IsUnlockEntrance(row.ID));
        foreach (var form in entrances.Select(static row => row.UIFormId).Except([UIFormId.MockMainForm]).Concat([UIFormId.SettingForm, UIFormId.UserInfoForm]))
        {
            Try(form, () => forms[form] = Open(form, null, null));
            Clear();
        }
        return forms;
    }

    private void CheckOwnDeed(Promises.Retry row)
    {
        // Congratulations come first.
        Hand.Wait(1);
        GameEntry.UI.CloseUIForm(UIGroupId.Dialog);
        Hand.Wait(0.5f);
        if (GameEntry.UI.HasUIForm(row.Form))
        {
            string after = Words(row.Form);
            Clear();
            if (Difference(after, Open(row.Form, row.With, row.Tab)) is { } fault)
            {
                m_Faults.Add($"{row.Form} {row.During?.Kind}: after {row.Button} it {fault}");
            }
        }
    }

    // By the server's messages, as in play.
    private void Happen(Action<Player, RESOURCE> change)
    {
        var gains = new RESOURCE();
        Server.People.Act(UserDataManager.Instance.GetUserId(), player =>
        {
            change(player, gains);
            return 0;
        }).Wait();
        // Its answer comes after whatever was pushed.
        bool isHeard = false;
        Scope.Program.Ask(new GameExpand.C_GET_MAIL_INFO(), (GameExpand.S_GET_MAIL_INFO _) => isHeard = true);
        Hand.WaitFor("what has happened", () => isHeard);
        AnalysisServerMgr.SyncAnalysisServerResourceData(gains, UIExtension.GetSceneStart());
        Hand.Wait(1);
    }

    private string Open(UIFormId form, object? with, string? tab)
    {
        GameEntry.UI.OpenUIForm(form, with is Func<object?> ask ? ask() : with);
        Hand.Get(form.ToString());
        Hand.Wait(1);
        if (tab != null)
        {
            Hand.Tap(tab);
            Hand.Wait(0.5f);
        }
        return Words(form);
    }

    // Closes whatever has come up.
    private void Clear()
    {
        for (int quiet = 0; quiet < 2; quiet++)
        {
            if (!GameEntry.UI.IsIdle(UIGroupId.Default) || !GameEntry.UI.IsIdle(UIGroupId.Dialog))
            {
                GameEntry.UI.CloseUIForm(UIGroupId.Default, UIGroupId.Dialog, UIGroupId.Tips);
                quiet = 0;
            }
            Hand.Wait(0.4f);
        }
    }

    // What sways may pass what stands beside it.
    private static string Words(UIFormId form) =>
        string.Join(Seen.Gap, Seen.In(Vantry.Workbench.Hand.Find(form.ToString()), false).Split(Seen.Gap).Order(StringComparer.Ordinal));

    private static Dictionary<string, string[]> Belongings() => s_All.SelectMany(static each => each.Belongings)
        .ToDictionary(static each => each.Name, static each => each.State().Cast<object>().Select(static one => one.ToString()!).ToArray());
}
