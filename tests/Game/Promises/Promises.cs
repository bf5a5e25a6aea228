using System.Collections;
using CommonMap;
using Vantry.Config;
using Vantry.Game;
using Vantry.Server;

namespace Vantry.Tests.Game;

/// <summary>What a feature promises whoever plays it, in a file of its own beside this one. <see cref="PromisesTest"/> finds them all, and keeps them in one game.</summary>
internal abstract class Promises
{
    /// <summary>A form, and how somebody gets to what is promised there.</summary>
    /// <param name="From">Where the tab is that leads there, if it stands in another form.</param>
    public sealed record Page(UIFormId Form, object? With, string? Tab, bool IsOnCloudrow, Occasion? During, UIFormId From);

    /// <param name="Change">What the server does while the form is open.</param>
    /// <param name="Deed">Or the player, elsewhere.</param>
    public sealed record FormUpdate(Page Page, Action<Player, RESOURCE>? Change, Action? Deed);

    /// <param name="Outcome">Becomes another when the tap has done what it says.</param>
    /// <param name="IsNextShown">Opened again, the form shows what comes next.</param>
    /// <param name="Price">The player has exactly this before.</param>
    public sealed record Retry(Page Page, string Button, Func<object?> Outcome, bool IsNextShown, Func<(int Id, int Count)>? Price);

    /// <summary>Something on the island, and what a player does with it.</summary>
    /// <param name="Bring">Brings it there.</param>
    /// <param name="Find">Null when it has gone.</param>
    /// <param name="Outcome">Becomes another when a tap has done what it says.</param>
    /// <param name="Button">What is tapped then: in the form that opens, in the bar below, or over the thing.</param>
    public sealed record Thing(string Name, Action<Player> Bring, Func<Entity?> Find, Func<object?> Outcome, string? Button);

    /// <summary>Something that comes and goes.</summary>
    public sealed record Occasion(GameFunctionType Kind, Action<Player, RESOURCE> Prepare);

    private Occasion? m_During;

    public List<Action<Player>> Setups { get; } = [];
    public List<FormUpdate> FormUpdates { get; } = [];
    public List<(string Name, Func<IEnumerable> State)> Belongings { get; } = [];
    public List<Action<Player, RESOURCE>> ServerChanges { get; } = [];
    public List<Action> PlayerActions { get; } = [];
    public List<Retry> Retried { get; } = [];
    public List<Thing> Things { get; } = [];
    public IEnumerable<Page> Pages => FormUpdates.Select(static row => row.Page).Concat(Retried.Select(static row => row.Page));

    /// <summary>Everything plays on one island and one street, both well furnished. This has happened there before.</summary>
    protected void AddSetup(Action<Player> prepare) => Setups.Add(prepare);

    /// <summary>What is promised from here on holds while this goes on.</summary>
    /// <param name="prepare">Happens first.</param>
    /// <returns>Opens its page.</returns>
    protected ActivityBaseViewParam During(GameFunctionType kind, Action<Player, RESOURCE> prepare)
    {
        m_During = new Occasion(kind, prepare);
        return new ActivityBaseViewParam(kind);
    }

    /// <summary>An open form shows what it would show if it were opened now.</summary>
    /// <param name="with">What it is opened with; a Func{object} is asked first.</param>
    /// <param name="tab">What is tapped there first.</param>
    protected void ExpectFormUpdate(
        UIFormId form,
        Action<Player, RESOURCE> change,
        object? with = null,
        string? tab = null,
        bool isOnCloudrow = false
    ) => FormUpdates.Add(new FormUpdate(new Page(form, with, tab, isOnCloudrow, m_During, form), change, null));

    /// <summary>The same of something that the player does.</summary>
    protected void ExpectFormUpdate(UIFormId form, Action deed, string? tab = null, UIFormId from = UIFormId.None, object? with = null) =>
        FormUpdates.Add(
            new FormUpdate(new Page(form, with, tab, IsOnCloudrow: false, m_During, from == UIFormId.None ? form : from), null, deed)
        );

    /// <summary>The player has the same after a new login. What came with one may be missing after both, so that something must change it in between.</summary>
    protected void ExpectStateKept(string name, Func<IEnumerable> state) => Belongings.Add((name, state));

    /// <summary>Others do this while forms are open, before the new login.</summary>
    protected void AddServerChange(Action<Player, RESOURCE> change) => ServerChanges.Add(change);

    /// <summary>The player does this before the new login.</summary>
    protected void AddPlayerAction(Action deed) => PlayerActions.Add(deed);

    /// <summary>
    /// A tap that was refused does the next time what it says, and the form shows what came of it. After that the button does so again, or says why not.
    /// </summary>
    /// <param name="isNextShown">Opened again, the form shows what comes next. So it isn't compared with what it showed after the tap.</param>
    /// <param name="from">The form in which the tab is, if it leads to this one.</param>
    /// <param name="price">What it costs. Whoever has exactly as much can have it.</param>
    protected void ExpectRetryWorks(
        UIFormId form,
        string button,
        Func<object?> outcome,
        object? with = null,
        string? tab = null,
        bool isOnCloudrow = false,
        bool isNextShown = false,
        UIFormId from = UIFormId.None,
        Func<(int Id, int Count)>? price = null
    ) =>
        Retried.Add(
            new Retry(
                new Page(form, with, tab, isOnCloudrow, m_During, from == UIFormId.None ? form : from),
                button,
                outcome,
                isNextShown,
                price
            )
        );

    /// <summary>
    /// Something on the island. When the server refuses what a tap on it asks, or the connection breaks before it has heard, everything is as it was, and the next tap does what it says.
    /// </summary>
    protected void ExpectThingWorks(string name, Action<Player> bring, Func<Entity?> find, Func<object?> outcome, string? button = null) =>
        Things.Add(new Thing(name, bring, find, outcome, button));

    /// <summary>The same of an item that stands there alone of its kind.</summary>
    /// <param name="outcome">It is used up if there is none.</param>
    /// <param name="prepare">What it has been through before.</param>
    protected void ExpectThingWorks(
        int item,
        Func<MergeItemCtrl, object?>? outcome = null,
        string? button = null,
        Action<Player, CommonMap.ITEM>? prepare = null
    )
    {
        MergeItemCtrl? Find() => ItemMgr.Instance.GetItems(item)?.FirstOrDefault() as MergeItemCtrl;
        ExpectThingWorks(
            $"{item}",
            player =>
            {
                var there = Vantry.Tests.Server.PlayerTest.CreateItem(player, item);
                prepare?.Invoke(player, there);
            },
            () => Find()?.Entity,
            () => Find() is { } there ? outcome?.Invoke(there) ?? true : null,
            button
        );
    }
}
