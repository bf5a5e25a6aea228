/*
 * Adds tabs to the first purchase page, one for each pack in the manager's dictionary when there
 * are several. The sorted product ids and the chosen index together determine Pack, which the base
 * class reads. OnOpen chooses the tab by what the player can take or buy, Refresh rebuilds the
 * tabs and then the page, and a tap on a tab fills the page alone.
 */
using Pack;

namespace Vantry.Game;

/// <summary>The first purchases of the island, with a tab for each.</summary>
public sealed class FirstTimeTopUpForm : FirstPurchaseForm
{
    /// <summary>
    /// The position of an id is the index of its tab, so tabs, red dots and m_CurrSubtab depend on
    /// the same sorting.
    /// </summary>
    private int[] m_ProductIds = [];
    private int m_CurrSubtab;
    private UINode m_Subtabs = null!;

    /// <summary>
    /// An index outside the ids looks up id 0. An id without a pack gives null, on which the base
    /// class closes the form.
    /// </summary>
    protected override SIGN_PACK? Pack =>
        FirstTimeTopUpMgr.Instance.PackDic.GetValueOrDefault(m_ProductIds.ElementAtOrDefault(m_CurrSubtab));

    protected override Scenery PageScenery => Scenery.Garden with { HorizonHeight = 300 };
    protected override float WordsTop => 150;

    protected override UINode Build()
    {
        base.Build();
        Page.Overlay.Add(new UINode("Subtabs", 1, 1).As(out m_Subtabs).AtAnchor(0, 0, 214, 614));
        return Page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_ProductIds = [.. FirstTimeTopUpMgr.Instance.PackDic.Keys.Order()];
        // The ids must be read before this search. It gives -1 when each pack is bought and used
        // up, and then the first tab is shown.
        m_CurrSubtab = Math.Max(0, FindFirstPack());
        Refresh();
    }

    protected override void Refresh()
    {
        // Packs may have come or gone since the last time, so the ids are read again before the
        // tabs are made.
        m_ProductIds = [.. FirstTimeTopUpMgr.Instance.PackDic.Keys.Order()];
        m_Subtabs.DestroyChildren();
        if (m_ProductIds.Length > 1)
        {
            var tabs = m_Subtabs.Add(
                Ui.SheetTabs(
                        m_CurrSubtab,
                        OnBtnSubtab,
                        [
                            .. m_ProductIds.Select(static id =>
                                ("Item/230104", Texts.Get("Common/YuanCount", FirstTimeTopUpMgr.Instance.PackDic[id].Product.Price))
                            ),
                        ]
                    )
                    .AtAnchor(0, 0)
            );
            for (int i = 0; i < m_ProductIds.Length; i++)
            {
                ((UINode)tabs.Children[i]).WithRedDot(-12, -14, FirstTimeTopUpMgr.Instance.RedDot, $"{m_ProductIds[i]}");
            }
        }

        base.Refresh();
    }

    protected override void AddScenery(UINode stage) => stage.Add(new ElfView(Species.Petalpip, ElfBody.Cute, 204).StandingAt(110, 700));

    // A steamer with a bun for each day.
    protected override void PlayAnim(SIGN_PACK pack)
    {
        // The steamer is the same for each pack, so it is added once and keeps running when the
        // tab changes. OnClose in the base class empties Holder.
        if (Holder.ChildCount == 0)
        {
            var buns = PrizeFigures.Buns();
            buns.SetAnimation(PrizeFigures.Effect, loops: false, 0);
            buns.AddAnimation(PrizeFigures.Idle, loops: true);
            Holder.Add(new FigureView(buns, 400, 400) { FigureHeight = 412 }.StandingAt(375, 530));
        }
    }

    protected override Surface CreateDay(CommonMap.SIGN day)
    {
        var bun = PrizeFigures.Bun();
        // A day that is ready uses the animations ending in 1, and days in other states those
        // ending in 2.
        string state = day.Status == FirstPurchaseDayState.Ready ? "1" : "2";
        bun.SetAnimation(PrizeFigures.Effect + state, loops: false, 0);
        bun.AddAnimation(PrizeFigures.Idle + state, loops: true);
        return base.CreateDay(day).With(new FigureView(bun, 84, 64) { FigureHeight = 190 }.FromTopLeft(-18, -2));
    }

    private void OnBtnSubtab(int index)
    {
        m_CurrSubtab = index;
        // The override isn't called here, so the tabs aren't rebuilt during their own callback.
        base.Refresh();
    }

    // Selects a pack with a reward to take, else one with rewards to come, else the first that can be bought.
    private int FindFirstPack()
    {
        // The list has the order of the ids, so an index found in it is also that of the tab.
        var packs = m_ProductIds.Select(static id => FirstTimeTopUpMgr.Instance.PackDic[id]).ToList();
        int ready = FindWith(FirstPurchaseDayState.Ready);
        if (ready >= 0)
        {
            return ready;
        }

        int pending = FindWith(FirstPurchaseDayState.Pending);
        return pending >= 0 ? pending : packs.FindIndex(static pack => !pack.IsBuy);

        int FindWith(int status) => packs.FindIndex(pack => pack.SignList.Any(day => day.Status == status));
    }
}
