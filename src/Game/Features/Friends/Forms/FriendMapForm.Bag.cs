/*
 * Keeps and shows the things caught on a friend's island. ResetBag sets the number of slots and
 * empties the list. Each catch then arrives as an event, flies to the bag button as particles, and
 * enters m_TempConfigIds only when they arrive. UpdateTempBackpack rebuilds the slots from that
 * list and from m_TempBagCount, so it has to run after a change to either.
 */
namespace Vantry.Game;

// What the player has collected on this visit. The server has already added it to the player's own island.
public sealed partial class FriendMapForm
{
    private const float c_SlotSize = 108;
    private const float c_Gap = 10;

    /// <summary>
    /// One entry for each thing, in order of arrival, so two of the same kind take two slots.
    /// </summary>
    private readonly List<int> m_TempConfigIds = [];
    private readonly LinearBox m_Slots = Ui.Row();
    private UINode m_Friend_BottomFlotageBagContentObj = null!;
    private RoundButton m_Friend_BottomFlotageBagBtn = null!;
    /// <summary>
    /// The least number of slots to show, filled or not. Catches don't change it.
    /// </summary>
    private int m_TempBagCount;

    private UINode BuildBag()
    {
        m_Slots.Gap = c_Gap;
        var content = Ui.Card()
            .Sized(560, 250)
            .With(
                Ui.Scroll(m_Slots).Stretched(18, 16, 18, 116),
                Ui.Row(
                        Ui.Paragraph(Texts.Get("UI/Friends/TapToCatch"), Role.Note).Flexible(),
                        Ui.Button(Texts.Get("UI/Friends/ShowMe"), Theme.Go, ShowDrifting).Sized(170, 70)
                    )
                    .Stretched(22, 142, 18, 16)
            );
        // This button fills its parent behind the card, so a tap beside the card closes the bag.
        m_Friend_BottomFlotageBagContentObj = new Button("TempFlotageBagOnClose")
            .OnClicked(() => ShowBag(false))
            .OnEscape()
            .Stretched()
            .With(content.AtAnchor(0.5f, 0, 0, 170))
            .Hidden();
        m_Friend_BottomFlotageBagBtn = CreateRoundButton(
            "TempFlotageBagOnClick",
            "MainUI/Function/Backpack",
            Texts.Get("Function/Backpack"),
            Theme.Calm,
            92,
            () => ShowBag(true)
        );
        return Ui.Stack(m_Friend_BottomFlotageBagContentObj, m_Friend_BottomFlotageBagBtn.AtAnchor(1, 0, -24, 34)).Stretched();
    }

    private void ShowBag(bool isOpen) => m_Friend_BottomFlotageBagContentObj.ActiveSelf = isOpen;

    private void ShowDrifting()
    {
        ShowBag(false);
        FlotageMgr.Instance.ShowDrifting();
    }

    private void ResetBag()
    {
        // If FriendsFlotageCount is 10 and CurFriendFlotageCount is 4, the bag starts with 6 empty
        // slots.
        m_TempBagCount = GameEntry.ConfigTable.Tables.DTGlobalConstant.Data.FriendsFlotageCount - Friends.CurFriendFlotageCount;
        m_TempConfigIds.Clear();
        ShowBag(false);
        UpdateTempBackpack();
    }

    private void UpdateTempBackpack()
    {
        m_Slots.DestroyChildren();
        // Extra things widen the bag instead of being cut off. With a count of 3, one id gives one
        // filled and two empty slots, and five ids give five filled ones.
        int count = Math.Max(m_TempBagCount, m_TempConfigIds.Count);
        for (int i = 0; i < count; i++)
        {
            // Past the end of the list this is 0, which marks an empty slot that can't be clicked.
            // Being declared inside the loop, it gives each OnClick its own id.
            int configId = m_TempConfigIds.ElementAtOrDefault(i);
            var slot = m_Slots.Add(new UINode("Slot", c_SlotSize, c_SlotSize));
            WhileOpen.OpenUISubView(
                UISubViewId.CommonEntityUIItem,
                new CommonEntityUIItemParams
                {
                    ConfigId = configId,
                    Parent = slot,
                    IsShowQualityBg = true,
                    NormalBgIndex = -2,
                    ItemTransfDeltaSize = new Vector2(110.4f, c_SlotSize),
                    IsClickable = configId != 0,
                    OnClick = _ => GameEntry.UI.OpenItemAccessForm(configId),
                }
            );
        }
    }

    private void OnPutFlotageInTempBackpack(PutItemInBackpackEventArgs e)
    {
        if (e.TempList is not { Count: > 0 } found)
        {
            return;
        }

        // A copy, since the things are added only when the particles arrive, and a change to the
        // event's list in the meantime must not alter them.
        int[] things = [.. found];
        WhileOpen.OpenUIEffect(
            "Effect/Common/ItemReceiveEff",
            new UIEffectItemParam
            {
                parent = this,
                LocPos = Camera.Main.WorldToUI(e.StartPos.ToVector2()),
                OnOpen = item =>
                {
                    if (item.Particles is not { } particles)
                    {
                        return;
                    }

                    // The y axis of particles points down.
                    particles.Target = item.ToLocal(m_Friend_BottomFlotageBagBtn.Position.ToVector2()) * new Vector2(1, -1);
                    particles.Arrived = () =>
                    {
                        // Removed before the things are added, so that one catch is counted once
                        // even if Arrived is raised again.
                        particles.Arrived = null;
                        AddCaughtItems(things);
                    };
                },
            }
        );
    }

    private void AddCaughtItems(int[] things)
    {
        // Ends a bounce that is still running, so that two quick catches don't scale the button
        // against each other. The last scale is 1, which brings the button back to its normal
        // size.
        Motions.EndAll(m_Friend_BottomFlotageBagBtn);
        var bounce = m_Friend_BottomFlotageBagBtn.Scope.Sequence();
        foreach (float scale in (ReadOnlySpan<float>)[1.1f, 0.92f, 1.05f, 1])
        {
            bounce.Append(m_Friend_BottomFlotageBagBtn.ScaleTo(scale, 0.05f));
        }

        m_TempConfigIds.AddRange(things);
        UpdateTempBackpack();
        // The message names each kind once, while the list keeps each piece: ids 5, 5 and 8 fill
        // three slots but give two names.
        TipsForm.ShowMessage(Texts.Get("UI/Friends/Caught", string.Join(", ", things.Distinct().Select(GameResourceMgr.GetResourceName))));
    }
}
