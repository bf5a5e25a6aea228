using GameExpand;

namespace Vantry.Game;

// The pages for elves: first the kind of elf, then the dress, then the elf that wears it.
public partial class RoleDressForm
{
    private readonly UIEntityAnchoring ElfIcon = new();
    private LinearBox ElfXiyoudBtn = null!;
    private TextButton m_BtnAll = null!;
    private Text ElfListNull = null!;
    private List<DRElfConfig> m_Kinds = [];
    private List<CommonMap.ELF_DRESS_INFO> m_Dresses = [];
    private List<ElfInfo> m_ElfChangeSkins = [];

    // Elves that already wear a dress aren't changed.
    private static IEnumerable<ElfInfo> Undressed =>
        Elves
            .GetElfChainList()
            .Where(static elf => elf.ActionStatusValue != ElfAction.Interacting && !Player.DicInfo.ContainsKey(elf.ElfServerId));

    private LinearBox BuildElfPages() =>
        Ui.Column(
            Ui.Tabs(OnValueChangeQuality, [Texts.Get("Common/All"), .. QualityWords.BestFirst.Select(static quality => quality.ToString())])
                .As(out ElfXiyoudBtn),
            m_OSA.Flexible(),
            Ui.Paragraph("", Role.Soft, 0.5f).As(out ElfListNull)
        );

    private void HideElfPages()
    {
        ElfXiyoudBtn.ActiveSelf = ElfListNull.ActiveSelf = m_BtnAll.ActiveSelf = ElfIcon.ActiveSelf = false;
        m_OSA.ActiveSelf = true;
        ElfIcon.Clear();
    }

    private void ElfTogChange()
    {
        if (Elves.IsElfLock)
        {
            if (Elves.DressSelect == RoleElfDressSelect.ToRoleDress)
            {
                CloseRoleView(() =>
                {
                    ToElfList();
                    GuideManager.Instance.CheckGuide(GuideID.ModelGuide_ElfDress_Plot, GuideID.ModelGuide_ElfDress_Finger);
                });
            }

            return;
        }

        ShowTab();
        if (
            Tables.DTFunctionUnlock.GetOrDefault(GameFunctionType.ElfDress)?.UnlockCondition is { Condition: Condition.Level, C: var level }
        )
        {
            TipsForm.ShowMessage(Texts.Get("UITips/LevelUnlockFunction", level, Texts.Get("UI/Cloths/ElfCloth")));
        }
    }

    private void ShowElfPage(RoleElfDressSelect page, int count, string nothing, bool hasTabs, bool hasAction, bool keepsPlace = false)
    {
        Elves.SelectPage(page);
        m_SelfRole.ActiveSelf = RoleToggleTop.ActiveSelf = m_BtnConfirm.ActiveSelf = m_BtnRefresh.ActiveSelf = false;
        ElfIcon.ActiveSelf = true;
        ElfXiyoudBtn.ActiveSelf = hasTabs;
        m_BtnAll.ActiveSelf = m_Page.ShowsButtons = hasAction && count > 0;
        m_OSA.ActiveSelf = count > 0;
        ElfListNull.ActiveSelf = count == 0;
        ElfListNull.Value = Texts.Get(nothing);
        WardrobeCell.SetCellCount(m_OSA, count, keepsPlace);
        ShowTab();
    }

    private void ToElfList()
    {
        m_Kinds = [.. Elves.ElfDic.GetValueOrDefault(Elves.CurrentQuality, []).OrderByDescending(static elf => elf.Quality)];
        m_Bind = BindKind;
        ShowElfPage(RoleElfDressSelect.ToElfList, m_Kinds.Count, "UI/Cloths/ElfClothNone", hasTabs: true, hasAction: false);
        ShowBeforeMirror(m_Kinds.Count > 0 ? m_Kinds[0].ID : 0);
    }

    private void OnValueChangeQuality(int index)
    {
        string quality = index == 0 ? ElfDressManager.All : QualityWords.BestFirst[index - 1].ToString();
        if (index > 0 && !Elves.ElfDic.ContainsKey(quality))
        {
            TipsForm.ShowMessage(Texts.Get("Tips/NoSelectQualityElfCloth"));
            int former = Array.FindIndex(QualityWords.BestFirst, static each => each.ToString() == Elves.CurrentQuality) + 1;
            ((Toggle)ElfXiyoudBtn.Children[former]).SetSilently(true);
            return;
        }

        if (quality != Elves.CurrentQuality)
        {
            Elves.SelectQuality(quality);
            ToElfList();
        }
    }

    private void BindKind(WardrobeCell cell, int index)
    {
        var elf = m_Kinds[index];
        cell.Show(
                WardrobeCell.Elf(elf.Prefab),
                (int)elf.Quality,
                isLit: false,
                elf.Name,
                () => GameEntry.Event.Fire(this, DressSelecElftEventArgs.Create(elf.ID))
            )
            .ShowRedDot(GameFunctionType.RoleDress, $"Elf.{elf.KeyChain}");
    }

    private void DressSelecElftFunc(int elf)
    {
        Elves.SelectElf(Tables.DTElfConfig[elf]);
        OpenSelectElfView();
    }

    private void OpenSelectElfView()
    {
        m_Dresses = Elves.ELF_DRESSList();
        Elves.SelectDress(m_Dresses.Count > 0 ? m_Dresses[0].ItemId : 0);
        m_Bind = BindDress;
        ShowElfPage(RoleElfDressSelect.ToElfSelect, m_Dresses.Count, "UI/Cloths/ElfClothNone", hasTabs: false, hasAction: false);
        if (m_Dresses.Count > 0)
        {
            // Each dress that the player owns speeds up all elves of this kind, whether it is worn or not.
            float time = m_Dresses.Aggregate(1f, static (time, dress) => time / Tables.DTElfCloth[dress.ItemId].HarvestAttr);
            ElfListNull.ActiveSelf = true;
            ElfListNull.Value = Texts.Get("UI/Cloths/PicksFaster", (int)((1 - time) * 100));
        }

        ShowBeforeMirror(Elves.EntityElfItem);
    }

    private void BindDress(WardrobeCell cell, int index)
    {
        var row = Tables.DTElfCloth[m_Dresses[index].ItemId];
        string mark = $"Elf.{row.ElfChainID}.{row.ElfClothID}";
        cell.Show(
                WardrobeCell.Elf(row.Prefab),
                (int)row.Quality,
                isLit: false,
                Texts.Get(row.ElfClothName),
                () =>
                {
                    GameEntry.Event.Fire(this, DressSkinSelecElftEventArgs.Create(row.ElfClothID));
                    GameEntry.RedDot.GetOrAddNode($"{nameof(GameFunctionType.RoleDress)}.{mark}").ChangeValue(0);
                    Player.Change_eLF_DRESS_INFOsData(row.ElfClothID);
                }
            )
            .WithBackground(row.ClothPic)
            .ShowRedDot(GameFunctionType.RoleDress, mark);
    }

    private void DressSkinSelecElftFunc(int dress)
    {
        Elves.SelectDress(dress);
        UpdateElfChangeSkinOSA();
        ShowBeforeMirror(dress);
    }

    // Elves without a dress come first.
    private void UpdateElfChangeSkinOSA(bool keepsPlace = false)
    {
        m_ElfChangeSkins = Elves
            .GetElfChainList()
            .OrderBy(static elf => Player.DicInfo.GetValueOrDefault(elf.ElfServerId, elf.DRElf.ID))
            .KeepPlaces(keepsPlace ? m_ElfChangeSkins : [], static elf => elf.ElfServerId);
        m_Bind = BindElf;
        ShowElfPage(
            RoleElfDressSelect.ToElfChange,
            m_ElfChangeSkins.Count,
            "Tips/ElfClothLevelUnlock",
            hasTabs: false,
            hasAction: true,
            keepsPlace
        );
        RefreshDressAll();
    }

    private void RefreshDressAll() => m_BtnAll.IsEnabled = Undressed.Any();

    private void BindElf(WardrobeCell cell, int index)
    {
        var elf = m_ElfChangeSkins[index];
        int worn = Player.DicInfo.GetValueOrDefault(elf.ElfServerId);
        bool isWorn = worn == Elves.EntityElfSkinItem;
        cell.Show(
                WardrobeCell.Elf(worn > 0 ? Tables.DTElfCloth[worn].Prefab : elf.DRElf.Prefab),
                (int)elf.DRElf.Quality,
                isWorn,
                "",
                () => ChangeSkin(elf, isWorn)
            )
            .WithButton(Texts.Get(isWorn ? "UI/Cloths/PutBack" : "UI/Cloths/DressUp"), isWorn ? Theme.Calm : Theme.Go);
        cell.Sign.ActiveSelf = isWorn;
    }

    private static void ChangeSkin(ElfInfo elf, bool isWorn)
    {
        if (elf.ActionStatusValue == ElfAction.Interacting)
        {
            TipsForm.ShowMessage(Texts.Get("Tips/ElfPlaying"));
        }
        else if (isWorn)
        {
            Elves.C_ELF_DRESS_UPDATE([new TAKE_OFF_DRESS { ElfId = elf.ElfServerId, DressId = Elves.EntityElfSkinItem }], null);
        }
        else
        {
            Elves.C_ELF_DRESS_UPDATE(null, [CreateWearRequest(elf)]);
        }
    }

    private static void AllElfChangeSkin() => Elves.C_ELF_DRESS_UPDATE(null, Undressed.Select(CreateWearRequest));

    private static WEAR_DRESS CreateWearRequest(ElfInfo elf) =>
        new()
        {
            WearType = 2,
            ConfigId = elf.DRElf.ID,
            ElfId = elf.ElfServerId,
            DressId = Elves.EntityElfSkinItem,
        };

    private void DressChangeSkinSucElftFunc()
    {
        if (Elves.DressSelect == RoleElfDressSelect.ToElfChange)
        {
            m_OSA.Rebind();
            RefreshDressAll();
        }
    }

    private void ShowBeforeMirror(int configId)
    {
        ElfIcon.Clear();
        if (configId > 0)
        {
            ElfIcon.Show(configId);
        }

        ShowName(configId > 0 ? Tables.GetItemName(configId) : "", Tables.GetItemQuality(configId));
    }
}
