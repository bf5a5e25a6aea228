namespace Vantry.Game;

/// <summary>Shows the elves that a merge has given. It ends by itself, or with a tap, and then they appear on the map.</summary>
public sealed class ElfMergeForm : UGuiForm
{
    private const int c_MaxElves = 8;
    private const float c_OpenSeconds = 3;
    private const float c_MiddleX = 375;
    private const float c_Ground = 810;

    private ScenePage m_Page = null!;
    private UINode m_ElfIconsParent = null!;
    private UINode m_EffectParent = null!;
    private UINode m_Stars = null!;
    private Text m_TxtName = null!;
    private ElfMergeFormParam? m_ElfMergeFormParam;

    protected override UINode Build()
    {
        var page = m_Page = new ScenePage(Texts.Get("UI/ElfMerge/LookWho"), Scenery.Evening, 250) { MinHeight = 200, MaxZoom = 1.1f };
        page.CloseButton.ActiveSelf = false;
        page.Scene.With(
            new Rays(Theme.Lamp).FromTopLeft(-225, -90, 1200),
            Ui.Plinth(660, 3).CenteredAt(c_MiddleX, c_Ground + 5),
            new UINode("Elves").As(out m_ElfIconsParent).Stretched(),
            new UINode("Effect", 1, 1).As(out m_EffectParent).FromTopLeft(c_MiddleX, 590),
            new Button("Home").OnClicked(Close).Stretched()
        );
        page.SetContent(Ui.Column(Ui.Text("", Role.Heading, 0.5f).As(out m_TxtName), new UINode("Stars").As(out m_Stars).Sized(350, 66)));
        return page;
    }

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        m_ElfMergeFormParam = (ElfMergeFormParam)userData!;
        var ids = m_ElfMergeFormParam.ConfigIds;
        if (ids.Count == 0 || GameEntry.ConfigTable.Tables.DTElfConfig.GetOrDefault(ids[0]) is not { } row)
        {
            Log.Error("无对应等级");
            WhileOpen.Delay(0, Close);
            return;
        }

        // The new elves aren't on the island yet.
        bool isNewKind = !ElfMgr.Instance.ElfChainDicts.ContainsKey(row.KeyChain);
        m_Page.Sign.SetTitle(isNewKind ? Texts.Get("UI/ElfMerge/LookWho") : Texts.Get("UI/ElfMerge/Merged"));
        m_TxtName.Value = string.Join(
            " · ",
            ids.GroupBy(static id => GameEntry.ConfigTable.Tables.DTElfConfig[id].Name)
                .Select(static same => same.Count() > 1 ? $"{same.Key} × {same.Count()}" : same.Key)
        );
        m_Stars.Add(Ui.Stars(row.Level, row.HighestLevel, 62).Stretched()).MainAlign = Align.Center;
        ArrangeElves([.. ids.Take(c_MaxElves)]);
        // The effect is larger for more elves.
        string size = ids.Count switch
        {
            >= 8 => "20",
            >= 6 => "15",
            >= 4 => "10",
            >= 2 => "5",
            _ => "",
        };
        Effects.PlayInForm((row.Quality <= Quality.B ? "MergeJuElfEff" : "MergeSeElfEff") + size, m_EffectParent);
        PlayUISound(SoundId.ElfMerge);
        WhileOpen.Delay(c_OpenSeconds, Close);
    }

    protected override void OnClose(bool isShutdown, object? userData)
    {
        base.OnClose(isShutdown, userData);
        m_ElfIconsParent.DestroyChildren();
        m_Stars.DestroyChildren();
        if (isShutdown || m_ElfMergeFormParam is not { } param)
        {
            return;
        }

        m_ElfMergeFormParam = null;
        param.OnMergePerformFinished();
        ElfListManager.Instance.ElfListFormRefresh(isNeedGetElfAllList: true, isNeedChangeQuality: false);
        if (param.ConfigIds.Count > 0)
        {
            GameEntry.UIPopupMgr.PreShowPopup(new UIPopupParams(UIFormId.DiscoverNewElfForm, param.ConfigIds[0]));
        }
    }

    // From three elves on there are two rows. Those in the back row are smaller, and stand in the gaps of the other.
    private void ArrangeElves(int[] ids)
    {
        int behind = ids.Length > 2 ? ids.Length / 2 : 0;
        for (int i = 0; i < ids.Length; i++)
        {
            bool isBehind = i < behind;
            int count = isBehind ? behind : ids.Length - behind;
            int place = isBehind ? i : i - behind;
            float height =
                count > 2 ? 280
                : behind > 0 ? 340
                : 450;
            if (isBehind)
            {
                height *= 0.85f;
            }

            float step = Math.Min(318, 560f / count);
            float aside =
                behind * 2 != ids.Length || behind == 0 ? 0
                : isBehind ? 0.25f
                : -0.25f;
            string species = GameEntry.ConfigTable.Tables.DTElfConfig[ids[i]].FigureName;
            var elf = m_ElfIconsParent.Add(
                new ElfView(species, ElfBody.Cute, height).StandingAt(
                    c_MiddleX + (place - (count - 1) / 2f + aside) * step,
                    c_Ground - (isBehind ? 150 : 0)
                )
            );
            elf.LocalScale = Vector3.Zero;
            elf.ScaleTo(1, 0.4f).SetEase(Eases.OutBack).SetDelay(0.3f + i * 0.08f);
        }
    }
}
